/**
 * Which parts of a card follow a change of the profile: those that still say what the profile said. What somebody
 * has changed on the card itself stays.
 */
import { type CardFormMaster, resolveCardFormFieldMeta } from '@/cards/cardForm';
import { getProfilePrefillData, normalizePhoneShapedValue } from '@/cards/cardFormState';
import { asText, getValue, isFilled, isObject, type PlainObject } from '@/core/util/objects';
import type { Person } from '@/data/records/person/person';
import { isSameAnswer } from '@/forms/values/formValues';

/** The parts of the profile by the keys that fields of cards are bound to, as forms are filled in from them. */
export type ProfileValues = Readonly<PlainObject>;

export const profileValuesOf = (person: Person): ProfileValues => ({
  ...getProfilePrefillData(person),
  alias: person.alias || undefined,
  email: person.emailList[0]?.address,
});

export const ADDRESS_KEYS: readonly string[] = ['address', 'homeAddress', 'workAddress', 'otherAddress'];
const NAME_KEYS: ReadonlySet<string> = new Set(['givenName', 'familyName', 'alias']);
const ADDRESS_PARTS = ['house', 'street', 'city', 'district', 'state', 'postCode', 'country'];

/** Where it is, without the floor, the name that people gave it, and other matters of spelling. */
export const toCanonicalAddress = (address: unknown): string =>
  ADDRESS_PARTS.flatMap((part) => asText(getValue(address, part))?.trim().toLowerCase() || []).join('|');

/** A text that stands for an address takes its text. */
const inFormOf = (held: unknown, value: unknown): unknown =>
  typeof held === 'string' && isObject(value) ? value.formatted || value.short : value;

function isSame(key: string, one: unknown, other: unknown): boolean {
  const isText = [one, other].some((value) => typeof value === 'string');
  if (isText || !ADDRESS_KEYS.includes(key)) return isSameAnswer(one, other);
  return toCanonicalAddress(one) === toCanonicalAddress(other);
}

const says = (key: string, value: unknown): boolean =>
  ADDRESS_KEYS.includes(key) && isObject(value) ? toCanonicalAddress(value) !== '' : isFilled(value);

/** Chinese names are written with and without a blank. */
const isSameName = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' && typeof other === 'string' && one.replace(/\s/g, '') === other.replace(/\s/g, '');

interface HeldCard {
  readonly displayName?: string | null;
  readonly formData?: unknown;
}

export interface CardChanges {
  readonly displayName?: string;
  /** Of the card's form, by field. */
  readonly values: PlainObject;
}

/** Null when nothing of the card follows. */
export function cardChangesFor(
  card: HeldCard,
  master: CardFormMaster | null,
  before: ProfileValues,
  after: ProfileValues,
): CardChanges | null {
  if (getValue(master, 'formTemplate.config.followProfile') === false) return null;
  const fields = new Map(resolveCardFormFieldMeta(master, 'edit'));
  if (!fields.has('alias')) fields.set('alias', { required: false, profileKey: 'alias' });

  const newName = asText(after.displayName);
  const isRenamed = Boolean(before.displayName && newName && newName !== before.displayName);
  const isNameBound = fields.get('displayName')?.profileKey !== null;
  const followsName = isRenamed && isNameBound && isSameName(card.displayName, before.displayName);

  const held: PlainObject = isObject(card.formData) ? card.formData : {};
  // Cards can be held for somebody else of the family.
  const isOwn = ['givenName', 'familyName'].every((name) => !isFilled(held[name]) || held[name] === before[name]);
  const values: PlainObject = {};
  for (const [name, { required, profileKey: key }] of fields) {
    if (key === null || (NAME_KEYS.has(key) && !isOwn)) continue;
    const value = normalizePhoneShapedValue(name, held[name]);
    if (!says(key, value)) continue;
    const [was, is] = [inFormOf(value, before[key]), inFormOf(value, after[key])];
    const isTaken = key === 'displayName' ? isSameName(value, was) : isSame(key, value, was);
    if (!isTaken || isSame(key, is, was) || (required && !says(key, is))) continue;
    values[name] = is ?? (typeof value === 'string' ? '' : null);
  }
  if (!followsName && Object.keys(values).length === 0) return null;
  return { ...(followsName && { displayName: newName }), values };
}
