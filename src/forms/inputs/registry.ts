/** Which component takes which kind of value. */
import { AgreementInput } from './agreement/AgreementInput';
import { CheckboxInput } from './boolean/CheckboxInput';
import { SwitchInput } from './boolean/SwitchInput';
import { ToggleInput } from './boolean/ToggleInput';
import { DynamicListInput } from './dynamicList/DynamicListInput';
import type { InputComponent } from './kit/contract';
import { HiddenInput } from './kit/HiddenInput';
import type { InputType } from './kit/inputTypes';
import { OrvikTextInput } from './kit/OrvikTextInput';
import { CheckboxListInput } from './options/CheckboxListInput';
import { RadioListInput } from './options/RadioListInput';
import { SwitchListInput } from './options/SwitchListInput';
import { PhoneInput } from './phone/PhoneInput';
import { DateTimeInput } from './pickers/dates/DateTimeInput';
import { SlotInput } from './pickers/slots/SlotInput';
import { SelectInput } from './select/SelectInput';
import { SliderInput } from './slider/SliderInput';
import { AddressAutocompleteInput } from './special/address/AddressAutocompleteInput';
import { BarcodeInput } from './special/BarcodeInput';
import { CardNumberInput } from './special/CardNumberInput';
import { ExtendedInput } from './special/ExtendedInput';
import { MoneyInput } from './special/MoneyInput';
import { QuantityListInput } from './stepper/QuantityListInput';
import { StepperInput } from './stepper/StepperInput';

/** Whatever has no line here is typed as text. */
const INPUT_COMPONENTS: Readonly<Partial<Record<InputType, InputComponent>>> = {
  address: AddressAutocompleteInput,
  agreement: AgreementInput,
  barcode: BarcodeInput,
  cardNumber: CardNumberInput,
  checkbox: CheckboxInput,
  checkboxList: CheckboxListInput,
  date: DateTimeInput,
  datetime: DateTimeInput,
  dynamicList: DynamicListInput,
  extended: ExtendedInput,
  hidden: HiddenInput,
  mobile: PhoneInput,
  money: MoneyInput,
  radioList: RadioListInput,
  select: SelectInput,
  slider: SliderInput,
  quantityList: QuantityListInput,
  slot: SlotInput,
  stepper: StepperInput,
  switch: SwitchInput,
  switchList: SwitchListInput,
  tel: PhoneInput,
  time: DateTimeInput,
  toggle: ToggleInput,
};

/**
 * Falls back to OrvikTextInput in two cases: the table has no entry of its own for the type, or
 * the entry it has is undefined, which the Partial type allows. The own-property check comes first
 * because a plain object also inherits names. For 'constructor' a bare lookup would give the
 * built-in Object function and that would be drawn as a component, while here it gives the text
 * input. 'money' gives MoneyInput, and 'date', 'datetime' and 'time' share DateTimeInput. The
 * result is never undefined, so a new InputType that is left out of the table raises no error and
 * simply shows up as a text field.
 */
export const getInputComponent = (type: InputType): InputComponent =>
  (Object.hasOwn(INPUT_COMPONENTS, type) && INPUT_COMPONENTS[type]) || OrvikTextInput;
