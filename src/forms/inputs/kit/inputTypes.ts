/**
 * The kinds of input that a form may ask for, and how they differ.
 *
 * The values stand in stored form definitions and in those of the server: none ever changes.
 */
import type { InputConfigs } from './inputConfigs';

export const InputType = {
  TEXT: 'text',
  TEXTAREA: 'textarea',
  EMAIL: 'email',
  PASSWORD: 'password',
  URL: 'url',
  SEARCH: 'search',
  NUMBER: 'number',
  MONEY: 'money',
  STEPPER: 'stepper',
  QUANTITY_LIST: 'quantityList',
  SLIDER: 'slider',
  SWITCH: 'switch',
  TOGGLE: 'toggle',
  RADIO_LIST: 'radioList',
  SWITCH_LIST: 'switchList',
  CHECKBOX: 'checkbox',
  CHECKBOX_LIST: 'checkboxList',
  AGREEMENT: 'agreement',
  DATE: 'date',
  TIME: 'time',
  DATETIME: 'datetime',
  SLOT: 'slot',
  DYNAMIC_LIST: 'dynamicList',
  SELECT: 'select',
  MOBILE: 'mobile',
  TEL: 'tel',
  EXTENDED: 'extended',
  CARD_NUMBER: 'cardNumber',
  BARCODE: 'barcode',
  ADDRESS: 'address',
  /** A value that travels with the form unseen. */
  HIDDEN: 'hidden',
} as const;
export type InputType = (typeof InputType)[keyof typeof InputType];

type Types = readonly InputType[];

/** What is typed freely. */
export const TEXT_INPUT_TYPES: Types = [
  InputType.TEXT,
  InputType.TEXTAREA,
  InputType.EMAIL,
  InputType.PASSWORD,
  InputType.URL,
  InputType.SEARCH,
  InputType.NUMBER,
];

/** They grow with what is typed. */
export const MULTILINE_INPUT_TYPES: Types = [InputType.TEXTAREA, InputType.ADDRESS];

/** Lists of options to choose from. */
export const SELECTION_INPUT_TYPES: Types = [
  InputType.RADIO_LIST,
  InputType.CHECKBOX_LIST,
  InputType.SWITCH_LIST,
  InputType.QUANTITY_LIST,
  InputType.DYNAMIC_LIST,
];

/** Their value is yes or no; only yes counts as filled. */
export const BOOLEAN_INPUT_TYPES: Types = [InputType.SWITCH, InputType.CHECKBOX, InputType.AGREEMENT];

/** No line to type or choose on: no border, and a tap beside the control means nothing. */
export const NON_TEXT_INPUT_TYPES: Types = [
  ...SELECTION_INPUT_TYPES,
  ...BOOLEAN_INPUT_TYPES,
  InputType.STEPPER,
  InputType.SLIDER,
  InputType.TOGGLE,
];

/** They open a picker, and can be cleared without having the focus. */
export const PICKER_INPUT_TYPES: Types = [
  InputType.SELECT,
  InputType.DATE,
  InputType.TIME,
  InputType.DATETIME,
  InputType.SLOT,
];

/** They draw the frame around their entry themselves. */
export const SELF_CONTAINED_INPUT_TYPES: Types = [
  ...SELECTION_INPUT_TYPES,
  InputType.TOGGLE,
  InputType.EXTENDED,
  InputType.CARD_NUMBER,
  InputType.BARCODE,
  InputType.ADDRESS,
  InputType.HIDDEN,
];

/** Neither label nor frame, hint or message. */
export const RENDERLESS_INPUT_TYPES: Types = [InputType.HIDDEN];

/** The one block of a field's `inputConfigs` that its input reads; text types have none. */
export const INPUT_TYPE_CONFIG_MAP: Readonly<Partial<Record<InputType, keyof InputConfigs>>> = {
  money: 'currencyConfig',
  stepper: 'stepperConfig',
  quantityList: 'quantityListConfig',
  dynamicList: 'dynamicListConfig',
  radioList: 'optionsConfig',
  checkboxList: 'optionsConfig',
  switchList: 'optionsConfig',
  slider: 'sliderConfig',
  switch: 'switchConfig',
  checkbox: 'checkboxConfig',
  toggle: 'toggleConfig',
  agreement: 'agreementConfig',
  date: 'dateTimeConfig',
  time: 'dateTimeConfig',
  datetime: 'dateTimeConfig',
  slot: 'slotConfig',
  select: 'selectConfig',
  mobile: 'phoneConfig',
  tel: 'phoneConfig',
  extended: 'extendedConfig',
  cardNumber: 'cardNumberConfig',
  barcode: 'barcodeInputConfig',
  address: 'addressConfig',
};
