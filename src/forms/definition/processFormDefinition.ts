/**
 * Makes of a form definition what the form draws: its schema is completed from the catalogue of
 * well-known fields, and each name in its view becomes a field with an input, a label and settings.
 */
import { asText, isObject, mergeObject, type PlainObject } from '@/core/util/objects';
import { getFieldUI } from '@/forms/catalogue/fieldInputs';
import { getFieldSchema } from '@/forms/catalogue/fieldSchemas';
import type { FieldProps } from '@/forms/fields/fieldProps';
import type { InputConfigs } from '@/forms/inputs/kit/inputConfigs';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import type { AddItem } from '@/forms/layout/FormArray';
import type { FieldRule } from '@/forms/rules/rule';
import { isMandatory } from './fieldSchema';
import type { FormDefinition } from './formDefinition';
import type { JsonSchema } from './jsonSchema';
import { getViewFieldName } from './viewElements';

export interface FieldElement extends FieldProps {
  readonly renderType: 'field';
  readonly name: string;
  readonly type: InputType;
  readonly rule?: FieldRule;
}

/** The elements of a form: fields, groups and lists, and whatever else a definition may hold. */
type Elements = readonly unknown[];

interface GroupElement extends PlainObject {
  readonly renderType: 'section' | 'row';
  readonly elements: Elements;
}

export interface ArrayConfig {
  readonly minItems?: number;
  readonly maxItems?: number;
  readonly defaultValue?: unknown;
  readonly addButtonLabel?: string;
  readonly showDeleteButton?: boolean;
  /** Rows stay whose member `key` is in `notIn`, or not in `in`. */
  readonly canDelete?: { readonly key: string; readonly in?: readonly unknown[]; readonly notIn?: readonly unknown[] };
  readonly onAddItem?: AddItem;
  /** The fields of a row that is a single value. */
  readonly template?: (index: number) => Elements;
}

export interface ArrayElement {
  readonly renderType: 'array';
  readonly name?: string;
  readonly title?: string;
  readonly description?: string;
  readonly elements: Elements;
  readonly arrayConfig: ArrayConfig;
  readonly style?: unknown;
}

interface ProcessedDefinition extends Omit<FormDefinition, 'view'> {
  readonly view: { readonly elements: Elements };
}

const hasRenderType = (element: unknown, ...types: string[]): boolean =>
  isObject(element) && typeof element.renderType === 'string' && types.includes(element.renderType);

export const isFieldElement = (element: unknown): element is FieldElement => hasRenderType(element, 'field');
export const isGroupElement = (element: unknown): element is GroupElement => hasRenderType(element, 'section', 'row');
export const isArrayElement = (element: unknown): element is ArrayElement => hasRenderType(element, 'array');

const INPUT_BY_FORMAT: Readonly<Partial<Record<string, InputType>>> = {
  'date-time': InputType.DATETIME,
  date: InputType.DATE,
  time: InputType.TIME,
  email: InputType.EMAIL,
};
const INPUT_BY_TYPE: Readonly<Partial<Record<string, InputType>>> = {
  boolean: InputType.SWITCH,
  number: InputType.NUMBER,
  integer: InputType.NUMBER,
  array: InputType.SELECT,
};

function inputFor({ enum: choices, format, type }: JsonSchema = {}): InputType {
  if (choices?.length) return InputType.SELECT;
  const byType = typeof type === 'string' ? INPUT_BY_TYPE[type] : undefined;
  return (format && INPUT_BY_FORMAT[format]) || byType || InputType.TEXT;
}

/** "postCode" as "Post Code", where nobody has a better word. */
const titleOf = (name: string): string => {
  const spaced = name.replace(/[A-Z]/g, ' $&').trim();
  return spaced.charAt(0).toUpperCase() + spaced.slice(1);
};

/** A select offers the values that its schema allows, unless it has choices of its own. */
function withChoices(type: InputType, configs: InputConfigs, schema?: JsonSchema): InputConfigs {
  if (type !== InputType.SELECT || !schema?.enum || configs.selectConfig?.data) return configs;
  const data = schema.enum
    .filter((value) => value !== null)
    .map((value) => {
      const key = ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : '';
      const titles = schema.titleMap ?? {};
      return { label: Object.hasOwn(titles, key) ? titles[key] : key, value };
    });
  return data.length > 0 ? { ...configs, selectConfig: { ...configs.selectConfig, data } } : configs;
}

const toInputType = (value: unknown): InputType | undefined => Object.values(InputType).find((type) => type === value);

/** Settings of the definition win over the catalogue's, and for a bare name the catalogue's over the schema's title. */
function toField(name: string, settings: PlainObject | null, schema: JsonSchema): FieldElement {
  const known = getFieldUI(name);
  const property = schema.properties?.[name];
  const type = toInputType(settings?.type) ?? known?.type ?? inputFor(property);
  const title = property?.title ?? known?.label ?? getFieldSchema(name)?.title ?? titleOf(name);
  const configs = mergeObject(known?.inputConfigs, isObject(settings?.inputConfigs) ? settings.inputConfigs : {});
  return {
    ...known,
    ...settings,
    renderType: 'field',
    name,
    type,
    label: settings ? (asText(settings.label) ?? title) : (known?.label ?? title),
    schema: property,
    required: isMandatory(schema, name),
    inputConfigs: withChoices(type, configs, property),
  };
}

const isFieldDefinition = (element: PlainObject): boolean =>
  !('renderType' in element) &&
  (getViewFieldName(element) !== undefined || 'type' in element || 'inputConfigs' in element);

const elementsOf = (element: PlainObject): Elements => (Array.isArray(element.elements) ? element.elements : []);

/** A list of field names makes rows of single values, each entered like that field. */
function toArray(element: PlainObject, schema: JsonSchema): ArrayElement {
  const { name, title, description, style } = element;
  const given = elementsOf(element);
  const config: ArrayConfig = isObject(element.arrayConfig) ? element.arrayConfig : {};
  const base = {
    renderType: 'array',
    name: asText(name),
    title: asText(title),
    description: asText(description),
    style,
  } as const;
  if (!given.some((member) => typeof member === 'string')) {
    return { ...base, elements: given.map((member) => process(member, schema)), arrayConfig: config };
  }
  const template = (index: number): Elements =>
    given.map((member) => {
      if (typeof member !== 'string') return process(member, schema);
      return { type: InputType.TEXT, ...getFieldUI(member), renderType: 'field', name: `${base.name}.${index}` };
    });
  return { ...base, elements: [], arrayConfig: { defaultValue: '', ...config, template } };
}

/** What is of no known kind passes: whoever draws the form says so and goes on. */
function process(element: unknown, schema: JsonSchema): unknown {
  if (typeof element === 'string') return toField(element, null, schema);
  if (!isObject(element)) return element;
  if (isFieldDefinition(element)) {
    const name = getViewFieldName(element);
    return name ? toField(name, element, schema) : { renderType: 'field', name: 'unknown', type: InputType.TEXT };
  }
  if (isArrayElement(element)) return toArray({ ...element }, schema);
  if (!isGroupElement(element)) return element;
  return { ...element, elements: elementsOf(element).map((member) => process(member, schema)) };
}

/** The definition's own keywords win, member by member. */
function completeSchema(schema: JsonSchema): JsonSchema {
  if (!schema.properties) return schema;
  const properties = Object.entries(schema.properties).map(([name, property]) => [
    name,
    { ...getFieldSchema(name), ...property },
  ]);
  return { ...schema, properties: Object.fromEntries(properties) };
}

export function processFormDefinition(definition: FormDefinition | null | undefined): ProcessedDefinition {
  if (!definition) throw new Error('Form definition is required');
  const { name, title, description, tip, mode, styles, view } = definition;
  const schema = definition.schema && completeSchema(definition.schema);
  const elements = (view?.elements ?? []).map((element) => process(element, schema ?? {}));
  return { name, title, description, tip, schema, view: { elements }, mode, styles };
}

/** The named fields of a view, whatever they stand in. */
export const flattenFormElements = (elements: Elements): Array<PlainObject & { readonly name: string }> =>
  elements.flatMap((element) => {
    if (!isObject(element)) return [];
    if ('renderType' in element && Array.isArray(element.elements)) return flattenFormElements(element.elements);
    return typeof element.name === 'string' ? [{ ...element, name: element.name }] : [];
  });
