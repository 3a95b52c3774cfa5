/** What a kind of input is, and whether its value counts as one. */
import { isHiddenLongBarcode } from '@/core/barcodes/values';
import { logger } from '@/core/log/logger';
import { getText, getValue, isObject } from '@/core/util/objects';
import type { InputConfigs } from '@/forms/inputs/kit/inputConfigs';
import {
  BOOLEAN_INPUT_TYPES,
  INPUT_TYPE_CONFIG_MAP,
  InputType,
  MULTILINE_INPUT_TYPES,
  NON_TEXT_INPUT_TYPES,
  PICKER_INPUT_TYPES,
  RENDERLESS_INPUT_TYPES,
  SELECTION_INPUT_TYPES,
  SELF_CONTAINED_INPUT_TYPES,
  TEXT_INPUT_TYPES,
} from '@/forms/inputs/kit/inputTypes';

const log = logger('FormInputUtils');

const isIn =
  (types: readonly InputType[]) =>
  (type: string | undefined): boolean =>
    types.some((member) => member === type);

export const isBooleanType = isIn(BOOLEAN_INPUT_TYPES);
export const isMultilineInput = isIn(MULTILINE_INPUT_TYPES);
export const isNonTextInput = isIn(NON_TEXT_INPUT_TYPES);
export const isPickerInput = isIn(PICKER_INPUT_TYPES);
export const isRenderlessInput = isIn(RENDERLESS_INPUT_TYPES);
export const isSelectionInput = isIn(SELECTION_INPUT_TYPES);
export const isSelfContainedInput = isIn(SELF_CONTAINED_INPUT_TYPES);
export const isTextInput = isIn(TEXT_INPUT_TYPES);

/** A field's settings reduced to those that its kind of input reads. */
export function getConfigForInputType(type: InputType | undefined, inputConfigs?: InputConfigs): InputConfigs {
  const key = inputConfigs && type && Object.hasOwn(INPUT_TYPE_CONFIG_MAP, type) && INPUT_TYPE_CONFIG_MAP[type];
  // Stored definitions write null for what they leave open.
  return key ? { [key]: inputConfigs[key] ?? undefined } : {};
}

function isFilled(value: unknown, type?: string): boolean {
  if (value === null || value === undefined) return false;
  if (isBooleanType(type)) return value === true;
  // Blanks alone say nothing.
  if (typeof value === 'string') return value.trim() !== '';
  if (Array.isArray(value)) return value.length > 0;
  if (value instanceof Date) return !Number.isNaN(value.getTime());
  if (value instanceof Map || value instanceof Set) return value.size > 0;
  return typeof value !== 'object' || Object.keys(value).length > 0;
}

const isShownAsText = (value: unknown): boolean =>
  ['string', 'number', 'boolean'].includes(typeof value) && String(value).trim() !== '';

function isExtendedFilled(value: unknown, { extendedConfig }: InputConfigs): boolean {
  const { formatter, path } = extendedConfig?.inputMapping ?? {};
  if (extendedConfig?.interactionMode === 'input' || !(formatter || path)) return isFilled(value);
  if (!formatter) return isShownAsText(valueAtPath(value, path));
  try {
    const text = formatter(value);
    return Boolean(typeof text === 'string' ? text : text?.formattedValue);
  } catch (cause) {
    log.warn('checkHasValue - formatter error', undefined, cause);
    return value !== null && value !== undefined;
  }
}

/** A blank path means the value itself. */
export const valueAtPath = (value: unknown, path = ''): unknown => (path.trim() ? getValue(value, path) : value);

function isToggleFilled(value: unknown, { toggleConfig }: InputConfigs): boolean {
  const chosen = toggleConfig?.toggles?.find((toggle) => toggle.value === value);
  return Boolean(chosen?.label?.trim() || chosen?.icon);
}

/** A card whose number only repeats a long code has none to show. */
function hasCardNumber(value: unknown): boolean {
  const number = getText(value, 'number')?.trim();
  return Boolean(number) && !isHiddenLongBarcode(number, getText(value, 'barcode'), getText(value, 'barcodeType'));
}

export function checkHasValue(value: unknown, type?: string, inputConfigs: InputConfigs = {}): boolean {
  if (type === InputType.CARD_NUMBER) return isObject(value) && hasCardNumber(value);
  if (type === InputType.EXTENDED) return isExtendedFilled(value, inputConfigs);
  if (type === InputType.TOGGLE) return isToggleFilled(value, inputConfigs);
  return isFilled(value, type);
}

/** Whether a label makes room: a phone field always shows its country, a switch always itself. */
export function checkHasLabelValue(value: unknown, type?: string, inputConfigs?: InputConfigs): boolean {
  const isNeverEmpty = type === InputType.MOBILE || type === InputType.TEL || isBooleanType(type);
  return isNeverEmpty || checkHasValue(value, type, inputConfigs);
}
