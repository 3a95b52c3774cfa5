/** Puts what a brand finds wrong with a form to the fields that it is about. */
import { translate, translateFromData } from '@/core/i18n/translate';
import { getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import type { FormHandle } from '@/forms/form/BaseForm';

const MESSAGES: Readonly<Record<string, string>> = {
  required: 'err.validation_required',
  minLength: 'err.validation_min_length',
  minimum: 'err.validation_min_length',
  maxLength: 'err.validation_max_length',
  maximum: 'err.validation_max_length',
};
const ANY_OTHER = 'err.validation_format';

function fieldOf(error: PlainObject): string {
  if (error.keyword === 'required') return getText(error, 'params.missingProperty') ?? '';
  return (getText(error, 'instancePath') ?? '').replace(/^\//, '').replaceAll('/', '.');
}

function messageOf(error: PlainObject): string {
  const keyword = getText(error, 'keyword') ?? '';
  const limit = getText(error, 'params.schema');
  if (keyword === 'birthDate' && limit === 'minAge') {
    return translate('validation.minAge', { count: Number(getValue(error, 'params.value')) });
  }
  if (keyword === 'birthDate' && limit === 'maxAge') return translate('validation.maxAge');
  const key = Object.hasOwn(MESSAGES, keyword) ? MESSAGES[keyword] : undefined;
  return translateFromData(key ?? ANY_OTHER, { defaultValue: getText(error, 'message') });
}

/** Brings the first into view. Returns the names of the fields; none when the server named none that there could be. */
export function applyServerFormErrors(form: Pick<FormHandle, 'setError'> | null, errors: unknown): string[] {
  const found = objectsIn(errors).flatMap((error) => {
    const name = fieldOf(error);
    return name ? [{ name, message: messageOf(error) }] : [];
  });
  for (const [index, { name, message }] of found.entries()) {
    form?.setError(name, { type: 'server', message }, { shouldFocus: index === 0 });
  }
  return found.map(({ name }) => name);
}
