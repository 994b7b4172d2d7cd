/** The slices of pie charts, in this order. */
export const aPieChartColor = ['#C23531', '#2F4554', '#91C7AE', '#61A0A8', '#D48265', '#66CDAA', '#808000']

/** The answers to a question, in this order; behind the sixth come the chart kit's own colours. */
export const SURVEY_COLOURS = [
  '#9d4a4a', '#5d7f97', '#97b3bc', '#a5aaaa', '#778088', '#6f83a5', '#5470c6', '#91cc75', '#fac858', '#ee6666', '#73c0de', '#3ba272', '#fc8452', '#9a60b4', '#ea7ccc',
]

/** Of two slices the chart kit makes the second green. These are for what was achieved in the first one: green means good in every report. */
export const ACHIEVED_FIRST = ['#b6d634', '#5070dd']
