/**
 * What a brand checks about a new member before it takes them in. The app checks the same, but
 * an older one, or one that was tampered with, may not.
 */
import { APP_SETTINGS } from '@/core/settings/app';
import { isObject, type PlainObject } from '@/core/util/objects';
import { ApiFailure } from '../../http/failure';
import { partOf, type Row } from '../../records';

/** In the form of JSON Schema's errors, which is how the app finds the field. */
interface FieldError {
  keyword: string;
  /** "/" and the field's name; empty for one that is missing. */
  instancePath: string;
  params: PlainObject;
  message: string;
}

interface Template {
  fields: readonly string[];
  required?: readonly string[];
}

const USUAL_MINIMUM_AGE = 13;

const TEMPLATES: Readonly<Record<string, Template | undefined>> = APP_SETTINGS.card.formTemplates;

const isEmpty = (value: unknown): boolean => value === undefined || value === null || value === '';

const missing = (name: string): FieldError => ({
  keyword: 'required',
  instancePath: '',
  params: { missingProperty: name },
  message: `must have required property '${name}'`,
});

const wrong = (name: string, keyword: string, message: string, params: PlainObject = {}): FieldError => ({
  keyword,
  instancePath: `/${name}`,
  params,
  message,
});

function ageOf({ year, month, day }: PlainObject, now = new Date()): number {
  const isBefore =
    now.getMonth() + 1 < Number(month) || (now.getMonth() + 1 === Number(month) && now.getDate() < Number(day));
  return now.getFullYear() - Number(year) - (isBefore ? 1 : 0);
}

/** The programme's changes to its template, by field name. */
function patchesOf(master: Row): Map<string, PlainObject> {
  const { fields } = partOf(master, 'formTemplate');
  const patches = (Array.isArray(fields) ? fields : []).map((field) => (isObject(field) ? field : { name: field }));
  return new Map(patches.map((patch) => [String(patch.name), patch]));
}

const CHECKS: Readonly<Record<string, (value: unknown, patch: PlainObject) => FieldError | null>> = {
  email: (value) =>
    /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(String(value)) ? null : wrong('email', 'format', 'must match format "email"'),
  mobile: (value) => (/^\d{7,15}$/.test(String(value)) ? null : wrong('mobile', 'pattern', 'must match the pattern')),
  policy: (value) => (value === true ? null : wrong('policy', 'const', 'must be true')),
  agreement: (value) => (value === true ? null : wrong('agreement', 'const', 'must be true')),
  birth(value, patch) {
    const minAge = Number(partOf(partOf(patch, 'schema'), 'birthDate').minAge ?? USUAL_MINIMUM_AGE);
    if (isObject(value) && ageOf(value) >= minAge) return null;
    return wrong('birth', 'birthDate', `must be ${minAge} or older`, { schema: 'minAge', value: minAge });
  },
};

function requiredFields(master: Row, patches: Map<string, PlainObject>): Set<string> {
  const template = TEMPLATES[String(partOf(master, 'formTemplate').name)];
  const required = new Set(template?.required ?? template?.fields);
  for (const [name, patch] of patches) {
    if (patch.required === true) required.add(name);
    if (patch.required === false) required.delete(name);
  }
  return required;
}

export function checkForm(master: Row, values: PlainObject): void {
  const patches = patchesOf(master);
  const required = requiredFields(master, patches);
  const errors = [...required].filter((name) => isEmpty(values[name])).map(missing);
  for (const [name, check] of Object.entries(CHECKS)) {
    const error = isEmpty(values[name]) ? null : check(values[name], patches.get(name) ?? {});
    if (error) errors.push(error);
  }
  if (errors.length > 0) throw new ApiFailure(422, 'form_invalid', 'The form is not valid', errors);
}
