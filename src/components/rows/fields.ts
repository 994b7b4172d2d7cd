import type { Component } from 'vue'
import AmountField from '../form/AmountField.vue'
import DateField from '../form/DateField.vue'
import NumberField from '../form/NumberField.vue'
import PercentField from '../form/PercentField.vue'
import PickField from '../form/PickField.vue'
import TextArea from '../form/TextArea.vue'
import TextField from '../form/TextField.vue'
import ToggleField from '../form/ToggleField.vue'
import type { FieldKind } from './row'

/** The only place where a kind of field meets its component. */
export const fields = {
  text: TextField,
  number: NumberField,
  amount: AmountField,
  textarea: TextArea,
  toggle: ToggleField,
  date: DateField,
  percent: PercentField,
  lov: PickField,
  area: PickField,
  address: PickField,
  pick: PickField,
  show: PickField,
} satisfies Record<FieldKind, Component>
