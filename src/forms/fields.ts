import type { Component } from 'vue'
import AmountField from '@/components/fields/AmountField.vue'
import DateField from '@/components/fields/DateField.vue'
import DateRange from '@/components/fields/DateRange.vue'
import NumberField from '@/components/fields/NumberField.vue'
import PercentField from '@/components/fields/PercentField.vue'
import PickField from '@/components/fields/PickField.vue'
import TextArea from '@/components/fields/TextArea.vue'
import TextField from '@/components/fields/TextField.vue'
import ToggleField from '@/components/fields/ToggleField.vue'
import type { FieldKind } from './row'

/** The only place where a kind of field meets its component. */
export const fields = {
  text: TextField,
  number: NumberField,
  amount: AmountField,
  textarea: TextArea,
  toggle: ToggleField,
  date: DateField,
  dates: DateRange,
  percent: PercentField,
  lov: PickField,
  area: PickField,
  address: PickField,
  pick: PickField,
  show: PickField,
} satisfies Record<FieldKind, Component>
