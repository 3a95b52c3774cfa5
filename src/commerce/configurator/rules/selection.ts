/** How often things may be chosen, given what is in stock, and how people are told. */
import { getField, type PlainObject } from '@/core/util/objects';
import type { CustomCheck } from '@/forms/inputs/kit/contract';
import type { DynamicOption } from '@/forms/inputs/kit/inputConfigs';
import type { ChoiceValue } from '../../bagRecord';
import { isSameId, isSoldOut } from './itemConfig';

interface SelectionConstraints {
  /** The least number that has to be chosen is more than the stock allows. */
  readonly blocked: boolean;
  readonly effectiveUnique: boolean;
  readonly effectiveMaxPerOption?: number;
}

/** Where fewer different things are left than one has to choose, the same may be chosen again. */
export function normalizeSelectionConstraints(
  unique: boolean,
  minimum: number,
  values: readonly ChoiceValue[],
  maximum?: number,
): SelectionConstraints {
  if (!unique) return { blocked: false, effectiveUnique: false };
  const available = values.filter((value) => !isSoldOut(value));
  if (available.length >= minimum) return { blocked: false, effectiveUnique: true };
  if (available.length === 0) return { blocked: true, effectiveUnique: false };
  const stocks = available.map((value) => getField(value, 'inventory', 'number') ?? Number.POSITIVE_INFINITY);
  if (stocks.reduce((sum, stock) => sum + stock, 0) < minimum) return { blocked: true, effectiveUnique: false };
  const effectiveMaxPerOption = Math.ceil((maximum ?? minimum) / available.length);
  return { blocked: false, effectiveUnique: false, effectiveMaxPerOption };
}

/** Labels of the form: what there is to do in a group. */
export function buildLabelTip(group: PlainObject, perOptionCap?: number): string | readonly string[] | undefined {
  const min = getField(group, 'min', 'number') || undefined;
  const max = getField(group, 'max', 'number');
  // The product itself comes along in any case: only how it is wanted can be chosen.
  const isOpen = group.isMainOptionsBundle === true || (min === undefined && max === undefined);
  if (isOpen) return group.required === true ? 'i18n:form.required' : undefined;
  const tip =
    min === undefined
      ? `i18n:form.selectMax?count=${max}`
      : max === undefined
        ? `i18n:form.selectMin?count=${min}`
        : min === max
          ? `i18n:form.selectExactly?count=${min}`
          : `i18n:form.selectRange?min=${min}&max=${max}`;
  const hasCap = perOptionCap !== undefined && (max === undefined || perOptionCap < max);
  return hasCap ? [tip, `i18n:form.perOptionMax?count=${perOptionCap}`] : tip;
}

/** Of something that may be chosen more often than there is of it. */
export function lowStockOf(value: ChoiceValue, unique: boolean, cap: number | undefined): number | undefined {
  if (unique || cap === undefined || cap <= 1) return undefined;
  const stock = getField(value, 'inventory', 'number') ?? 0;
  return stock > 0 && stock < cap ? stock : undefined;
}

const PASSED = { isValid: true, severity: 'success', message: '' } as const;

/** Refuses more of an option than there may be. Undefined where none has a limit. */
export function buildQuantityCheck(options: readonly DynamicOption[]): CustomCheck | undefined {
  const capped = options.filter(({ maxQuantity }) => maxQuantity !== undefined);
  if (capped.length === 0) return undefined;
  return (value, standard) => {
    if (!standard.isValid) return standard;
    const instances: readonly PlainObject[] = Array.isArray(value) ? value : [];
    const countOf = (option: DynamicOption) => instances.filter((entry) => isSameId(entry.option, option.value)).length;
    const exceeded = capped.find((option) => countOf(option) > (option.maxQuantity ?? 0));
    if (!exceeded) return PASSED;
    return { isValid: false, severity: 'error', message: `i18n:bag.itemLeft?count=${exceeded.maxQuantity}` };
  };
}

/** As long as earlier choices wait to be made anew, something has to be chosen. */
export const requireChoice =
  (check: CustomCheck | undefined): CustomCheck =>
  (value, standard) =>
    Array.isArray(value) && value.length > 0
      ? (check?.(value, standard) ?? PASSED)
      : { isValid: false, severity: 'error', message: 'i18n:validation.isRequired' };
