/** Parts of a chosen address in other fields of the same form. */

import type { UseFormReturn } from 'react-hook-form';
import { getCountryName } from '@/core/countries/countries';
import { getLanguage } from '@/core/locale/locale';
import type { PlainObject } from '@/core/util/objects';
import { isGiven } from '@/core/util/objects';
import type { AddressConfig, AddressFieldMapping } from '@/forms/inputs/kit/inputConfigs';

type Form = UseFormReturn<PlainObject>;
type Mappings = AddressConfig['fieldMappings'];

const mappingsOf = (mappings: Mappings): Array<readonly [part: string, mapping: AddressFieldMapping]> =>
  Object.entries(mappings ?? {}).map(([part, mapping]) => [
    part,
    typeof mapping === 'string' ? { field: mapping } : mapping,
  ]);

const transformed = (value: unknown, transform?: string): unknown =>
  transform === 'countryName' && typeof value === 'string' ? getCountryName(value, getLanguage()) : value;

export function fillMappedFields(form: Form, mappings: Mappings, address: PlainObject): void {
  for (const [part, { field, onlyIfEmpty, transform }] of mappingsOf(mappings)) {
    const present = form.getValues(field);
    const isKept = onlyIfEmpty && isGiven(present) && present !== '';
    if (!isGiven(address[part]) || isKept) continue;
    form.setValue(field, transformed(address[part], transform), { shouldDirty: true });
    // It may have been said to be missing.
    form.clearErrors(field);
  }
}

/** What belonged to the chosen address doesn't belong to one that is typed. */
export function emptyMappedFields(form: Form, mappings: Mappings): void {
  for (const [, { field, keepOnManualEdit }] of mappingsOf(mappings)) {
    if (!keepOnManualEdit) form.setValue(field, null);
  }
}
