/** The people of the phone's address book whom something can be sent to. */
import { cleanseMobileNumber, formatMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced, isMobile, readNumber } from '@/core/phone/mobileNumber';
import type { PhoneContact } from '@/platform/contacts/types';
import { isValidName } from '@/settings/person/names';
import { normalizeName } from './fields';

export interface ContactNumber {
  /** The phone's own word, such as "mobile" or "work". */
  readonly label: string;
  /** In international form, "+6591234567", where it can be read as a number at all. */
  readonly number: string;
}

export interface Contact {
  readonly id: string;
  readonly name: string;
  /** As friends call them; absent for whoever has only a number. */
  readonly givenName?: string;
  /** The first one is taken unless the person chooses. */
  readonly numbers: readonly ContactNumber[];
  readonly email?: string;
  readonly imageUrl?: string;
  /** Has the app, as the server says. */
  readonly personId?: string;
  /** Those under which they have got already what is being shared. */
  readonly sharedNumbers?: readonly string[];
  /** Typed in, and in nobody's address book. */
  readonly isTyped?: boolean;
}

/** Shorter digits are taken for a search that found nobody. */
const LEAST_TYPED = 5;

/** Without what people note behind it: "Noor (gym)". */
const givenNameOf = (name: string): string | undefined => {
  const [given = ''] = name.split(/[([（【/,]/);
  return isValidName(given) ? given.trim() : undefined;
};

const nameOf = ({ givenName, familyName }: PhoneContact): string =>
  normalizeName(givenName === familyName ? givenName : `${givenName} ${familyName}`);

/** "00" is how many phones dial abroad. */
const withPlus = (number: string): string => number.trim().replace(/^00/, '+');

/**
 * Mobile numbers; numbers that nobody can classify only when there are no others, and never a landline:
 * whoever gets something proves their number by a message.
 */
function numbersOf({ phones }: PhoneContact, country: string): ContactNumber[] {
  const mobile = new Map<string, ContactNumber>();
  const unclear = new Map<string, ContactNumber>();
  for (const { label, number } of phones) {
    const read = readNumber(withPlus(number), country);
    if (read?.isValid()) {
      if (isMobile(read) && !mobile.has(read.number)) mobile.set(read.number, { label, number: read.number });
      continue;
    }
    const digits = cleanseMobileNumber(number);
    const sign = withPlus(number).startsWith('+') ? '+' : '';
    if (digits && !unclear.has(digits)) unclear.set(digits, { label, number: sign + digits });
  }
  return [...(mobile.size > 0 ? mobile : unclear).values()];
}

const keyOf = ({ numbers }: Contact): string => cleanseMobileNumber(numbers[0]?.number);

/** By name, each number once. */
export function toContacts(people: readonly PhoneContact[], country: string, language?: string): Contact[] {
  const { compare } = new Intl.Collator(language, { sensitivity: 'base' });
  const contacts = people
    .map(
      (one): Contact => ({
        id: one.id,
        name: nameOf(one),
        givenName: givenNameOf(one.givenName),
        numbers: numbersOf(one, country),
        email: one.emails?.[0],
        imageUrl: one.imageUrl,
      }),
    )
    .filter(({ name, numbers }) => name && numbers.length > 0)
    .sort((one, other) => compare(one.name, other.name));
  const taken = new Set<string>();
  return contacts.filter((contact) => {
    const key = keyOf(contact);
    return !taken.has(key) && taken.add(key);
  });
}

const withoutSpace = (text: string): string => text.toLowerCase().replace(/\s/g, '');

/** By parts of names, of e-mail addresses and of numbers, as they are stored or as they are written in `country`. */
export function searchContacts(contacts: readonly Contact[], query: string, country: string): readonly Contact[] {
  const wanted = withoutSpace(query);
  if (!wanted) return contacts;
  const digits = /^[+\d()-]+$/.test(wanted) ? cleanseMobileNumber(wanted) : '';
  return contacts.filter(
    ({ name, email = '', numbers }) =>
      withoutSpace(name).includes(wanted) ||
      email.toLowerCase().includes(wanted) ||
      (digits &&
        numbers.some(({ number }) =>
          [number, formatMobileNumberAdvanced(number, 'AUTO', country)].some((shown) =>
            shown.replace(/\D/g, '').includes(digits),
          ),
        )),
  );
}

/** Marks those who can be reached by one of the numbers. */
export function markSharedContacts(contacts: readonly Contact[], mobiles: readonly string[]): readonly Contact[] {
  const shared = new Set(mobiles.map(cleanseMobileNumber));
  if (shared.size === 0) return contacts;
  return contacts.map((contact) => {
    const known = contact.numbers.map(({ number }) => number);
    const sharedNumbers = known.filter((number) => shared.has(cleanseMobileNumber(number)));
    return sharedNumbers.length > 0 ? { ...contact, sharedNumbers } : contact;
  });
}

/** Somebody whose number was typed in; nothing as long as it can't be one. */
export function typedContact(query: string, country: string): Contact | undefined {
  const typed = withPlus(query.replace(/[^\d+]/g, ''));
  if (typed.length < LEAST_TYPED) return undefined;
  const read = readNumber(typed, country);
  if (!read?.isValid() && !typed.startsWith('+')) return undefined;
  const number = read?.isValid() ? read.number : formatMobileNumber(typed);
  const name = formatMobileNumberAdvanced(number, 'AUTO', country);
  return { id: `typed-${number}`, name, numbers: [{ label: '', number }], isTyped: true };
}
