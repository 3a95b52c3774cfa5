/** The phone's contacts as those whom the person gives something to. */
import { areMobileNumbersEqual, formatMobileNumber } from '@/core/phone/digits';
import { detectCountryISO2 } from '@/core/phone/mobileNumber';
import type { PartyServices } from '@/core/services';
import { addressBook } from '@/platform/contacts';
import type { PhoneContact } from '@/platform/contacts/types';
import { type Contact, toContacts } from './contacts/contacts';

const FRESH_FOR_MS = 300_000;

interface Reading {
  readonly since: number;
  readonly people: Promise<readonly PhoneContact[]>;
}

interface Prepared {
  readonly people: readonly PhoneContact[];
  readonly country: string;
  readonly language?: string;
  readonly contacts: readonly Contact[];
}

export class ContactService {
  private reading: Reading | null = null;
  /** Thousands of numbers take a moment to understand, and each picture of a friend asks for them. */
  private prepared: Prepared | null = null;

  constructor(private readonly personService: Pick<PartyServices['personService'], 'getPerson'>) {}

  /** Where the person's own number is from: numbers without a country code are read as ones of it. */
  getCountry(): string {
    const number = this.personService.getPerson()?.phoneList[0]?.fullNumber;
    return detectCountryISO2(formatMobileNumber(number));
  }

  /** By name. Fails without access to the contacts. */
  async getContacts({
    isFresh = false,
    language,
  }: {
    isFresh?: boolean;
    language?: string;
  } = {}): Promise<readonly Contact[]> {
    const people = await this.read(isFresh);
    const country = this.getCountry();
    const known = this.prepared;
    const isKnown = known?.people === people && known.country === country;
    if (isKnown && (!language || language === known.language)) return known.contacts;
    const contacts = toContacts(people, country, language);
    this.prepared = { people, country, language, contacts };
    return contacts;
  }

  async getContactByMobile(mobile: string): Promise<Contact | undefined> {
    const contacts = await this.getContacts();
    return contacts.find(({ numbers }) => numbers.some(({ number }) => areMobileNumbersEqual(number, mobile)));
  }

  private async read(isFresh: boolean): Promise<readonly PhoneContact[]> {
    const isOld = !this.reading || Date.now() - this.reading.since > FRESH_FOR_MS;
    if (isFresh || isOld) this.reading = { since: Date.now(), people: addressBook.read() };
    const reading = this.reading;
    try {
      return (await reading?.people) ?? [];
    } catch (cause) {
      if (this.reading === reading) this.reading = null;
      throw cause;
    }
  }
}

declare module '@/core/services' {
  interface PartyServices {
    contactService: ContactService;
  }
}
