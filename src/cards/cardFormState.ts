/**
 * What a card's form starts with: the person's profile, and over it what the card already holds.
 * A field that shows the profile unchanged follows it and need not be asked for again.
 */
import { stripMobilePlus } from '@/core/phone/digits';
import { isEmptyObj, isFilled, isObject, type PlainObject } from '@/core/util/objects';
import { toPlainObject } from '@/data/records/base/stringified';
import {
  type Address,
  type Email,
  EmailType,
  type ImportantDate,
  type Phone,
  PhoneType,
} from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { getFieldSchema } from '@/forms/catalogue/fieldSchemas';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import {
  excludeFieldsFromViewElements,
  findInViewElements,
  getViewFieldName,
  type ViewElement,
} from '@/forms/definition/viewElements';
import { cleanValues } from '@/forms/values/formValues';
import { primaryOf } from '@/settings/person/contactLists';
import { getDisplayName } from '@/settings/person/names';
import type { CardFormDefinition } from './cardForm';

/** A stored person, or what the account screens show of one. */
type Profile = Partial<Pick<Person, 'givenName' | 'familyName' | 'alias' | 'name' | 'fullName' | 'gender'>> & {
  readonly displayName?: string | null;
  readonly dateList?: ReadonlyArray<Partial<ImportantDate>> | null;
  readonly phoneList?: ReadonlyArray<Partial<Phone>> | null;
  readonly emailList?: ReadonlyArray<Partial<Email>> | null;
  readonly addressList?: ReadonlyArray<Partial<Address>> | null;
};

/** Forms hold these numbers without a leading plus. */
const PHONE_SHAPED_FIELDS: ReadonlySet<string> = new Set(['mobile', 'phone']);

export const normalizePhoneShapedValue = (name: string, value: unknown): unknown =>
  PHONE_SHAPED_FIELDS.has(name) && typeof value === 'string' ? stripMobilePlus(value) : value;

const nameOf = ({ givenName, familyName, alias, name, fullName }: Profile): string | null | undefined =>
  getDisplayName({ givenName, familyName, alias, nameOrder: name?.displayAs }) || fullName;

/** The parts of the profile that fields may start with, by key; only those that there are. */
export function getProfilePrefillData(person: Profile | null | undefined): PlainObject {
  const { familyName, givenName, gender, dateList, phoneList, emailList, addressList } = person ?? {};
  const { year, month, day } = dateList?.find(({ name }) => name === 'birth') ?? {};
  const isDay = [year, month, day].every((part) => typeof part === 'number');
  const phone = primaryOf(phoneList, PhoneType.MOBILE);
  const email = primaryOf(emailList, EmailType.HOME);
  const addressOf = (...types: string[]) =>
    types.map((type) => addressList?.find((address) => address.type === type)).find(Boolean);
  return cleanValues({
    displayName: person?.displayName || (person && nameOf(person)),
    familyName,
    givenName,
    gender,
    birth: isDay ? { year, month, day } : undefined,
    mobile: stripMobilePlus(phone?.fullNumber || phone?.number || ''),
    email: email?.address,
    // Copies: what is stored lives on, and may be gone before the form is.
    address: toPlainObject(addressOf('home', 'work', 'others') ?? addressList?.[0]),
    homeAddress: toPlainObject(addressOf('home')),
    workAddress: toPlainObject(addressOf('work')),
    otherAddress: toPlainObject(addressList?.find(({ type }) => type !== 'home' && type !== 'work')),
  });
}

/** Only what the form asks for; all of it for a form that names no fields. */
export function getScopedProfilePrefill(
  person: Profile | null | undefined,
  { schema }: Pick<CardFormDefinition, 'schema'>,
): PlainObject {
  const prefill = getProfilePrefillData(person);
  const { properties } = schema ?? {};
  if (!properties || isEmptyObj(properties)) return prefill;
  return Object.fromEntries(Object.entries(prefill).filter(([key]) => Object.hasOwn(properties, key)));
}

type Elements = readonly ViewElement[];

const elementsOf = ({ view }: CardFormDefinition): Elements => view?.elements ?? [];

/** The fields of the schema, and those that only the view knows, such as the note of the plain card form. */
function fieldNamesOf(definition: CardFormDefinition): string[] {
  const shown: string[] = [];
  findInViewElements(elementsOf(definition), (element) => {
    shown.push(getViewFieldName(element) ?? '');
    return false;
  });
  return [...new Set([...Object.keys(definition.schema?.properties ?? {}), ...shown])].filter(Boolean);
}

/** Where a form wants a text, an address gives its own. */
function toFieldValue(value: unknown, schema: JsonSchema): unknown {
  if (schema.type !== 'string' || typeof value === 'string') return value;
  return isObject(value) ? value.formatted || value.short : undefined;
}

function profileKeyOf(name: string, { config, ...definition }: CardFormDefinition): string | undefined {
  const element = findInViewElements(elementsOf(definition), (candidate) => getViewFieldName(candidate) === name);
  const bind = isObject(element) ? element.profileBind : undefined;
  if (typeof bind === 'string') return bind;
  return bind === false || config?.followProfile === false ? undefined : name;
}

export interface RegisterFormState {
  readonly initialValues: PlainObject;
  /** Fields that show the profile, and are told rather than asked. */
  readonly profileBoundKeys: ReadonlySet<string>;
  /** Without them. */
  readonly viewElementsForForm: Elements;
  readonly viewElementsFull: Elements;
  readonly submissionSchema?: JsonSchema;
}

export function composeRegisterFormState({
  definition,
  profileSnapshot,
  existingFormData,
}: {
  readonly definition: CardFormDefinition;
  readonly profileSnapshot: Profile | null | undefined;
  readonly existingFormData: Readonly<PlainObject> | null;
}): RegisterFormState {
  const prefill = getProfilePrefillData(profileSnapshot);
  const initialValues: PlainObject = {};
  const bound = new Set<string>();
  for (const name of fieldNamesOf(definition)) {
    const schema = { ...getFieldSchema(name), ...definition.schema?.properties?.[name] };
    const fromProfile = toFieldValue(prefill[profileKeyOf(name, definition) ?? ''], schema);
    const stored = existingFormData?.[name];
    if (isFilled(fromProfile)) {
      initialValues[name] = fromProfile;
      bound.add(name);
    }
    if (isFilled(stored)) {
      initialValues[name] = normalizePhoneShapedValue(name, stored);
      if (stored !== prefill[name]) bound.delete(name);
    }
  }
  const elements = elementsOf(definition);
  return {
    initialValues,
    profileBoundKeys: bound,
    viewElementsForForm: bound.size > 0 ? excludeFieldsFromViewElements(elements, bound) : elements,
    viewElementsFull: elements,
    submissionSchema: definition.schema,
  };
}

export interface EditFormState {
  readonly initialValues: PlainObject;
  readonly viewElements: Elements;
  readonly submissionSchema?: JsonSchema;
}

export function composeEditFormState({
  definition,
  existingFormData,
}: {
  readonly definition: CardFormDefinition;
  readonly existingFormData: Readonly<PlainObject>;
}): EditFormState {
  const stored = fieldNamesOf(definition).filter((name) => existingFormData[name] !== undefined);
  return {
    initialValues: Object.fromEntries(
      stored.map((name) => [name, normalizePhoneShapedValue(name, existingFormData[name])]),
    ),
    viewElements: elementsOf(definition),
    submissionSchema: definition.schema,
  };
}
