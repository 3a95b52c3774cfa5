/** The phone's contacts as those whom the person gives something to. */
import { AppError, Source } from '@/core/errors/appError';
import { SHARING } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { PermissionFeature, PermissionStatus, PermissionStatusUtils } from '@/core/permissions/vocabulary';
import { areMobileNumbersEqual, cleanseMobileNumber, formatMobileNumber } from '@/core/phone/digits';
import { detectCountryISO2 } from '@/core/phone/mobileNumber';
import type { PartyServices } from '@/core/services';
import { filledText, getText, getValue } from '@/core/util/objects';
import { cleanName } from '@/core/util/text';
import { addressBook } from '@/platform/contacts';
import type { PhoneContact } from '@/platform/contacts/types';
import { type Contact, markSharedContacts, searchContacts, toContacts } from './contacts/contacts';
import { normalizeEmail } from './contacts/fields';

const FRESH_FOR_MS = 300_000;
const MOST_SUGGESTED = 10;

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

interface ContactOptions {
  /** A part of a name, a number or an address. */
  readonly query?: string;
  /** Those known to have the app. */
  readonly includeRegistered?: boolean;
  readonly includeUnregistered?: boolean;
  readonly offset?: number;
  readonly limit?: number;
}

/** Somebody who has the app, as others see them. */
interface ContactProfile {
  readonly personId: string;
  readonly name?: string;
  readonly imageUrl?: string;
}

interface Services {
  readonly personService: Pick<PartyServices['personService'], 'getPerson'>;
  readonly permissionRepository: Pick<PartyServices['permissionRepository'], 'checkPermission' | 'requestPermission'>;
  readonly remoteService: Pick<PartyServices['remoteService'], 'call'>;
}

export class ContactService {
  private readonly log = logger('ContactService');
  private reading: Reading | null = null;
  private lastStatus: string = PermissionStatus.UNKNOWN;
  /** Thousands of numbers take a moment to understand, and each picture of a friend asks for them. */
  private prepared: Prepared | null = null;
  /** By number: each list of friends asks for the same ones. */
  private readonly profiles = new Map<string, Promise<ContactProfile | undefined>>();

  constructor(private readonly services: Services) {}

  /** Where the person's own number is from: numbers without a country code are read as ones of it. */
  getCountry(): string {
    const number = this.services.personService.getPerson()?.phoneList[0]?.fullNumber;
    return detectCountryISO2(formatMobileNumber(number));
  }

  async getPermissionStatus(): Promise<string> {
    const { status } = await this.services.permissionRepository.checkPermission(PermissionFeature.CONTACTS);
    this.lastStatus = status;
    return status;
  }

  /** As it was when somebody last asked the phone. */
  getCachedPermissionStatus(): string {
    return this.lastStatus;
  }

  /** Whether the app may read them, or some of them. What was read without is forgotten. */
  async requestPermissions(): Promise<boolean> {
    const isAllowed = await this.services.permissionRepository.requestPermission(PermissionFeature.CONTACTS);
    if (isAllowed) this.reading = null;
    return isAllowed;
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

  /** The same, with a mark on whoever has got already what is being shared, and whether the phone was asked before. */
  async getProcessedContactsWithCacheStatus(sharedNumbers: readonly string[] = []) {
    const isCached = this.reading !== null;
    return { contacts: markSharedContacts(await this.getContacts(), sharedNumbers), isCached };
  }

  /** Whether somebody is known to have the app. */
  isRegisteredUser({ personId }: Pick<Contact, 'personId'>): boolean {
    return Boolean(personId);
  }

  async fetchContacts({
    query = '',
    includeRegistered = true,
    includeUnregistered = true,
    offset = 0,
    limit = 0,
  }: ContactOptions = {}): Promise<readonly Contact[]> {
    return searchContacts(await this.getContacts(), query, this.getCountry())
      .filter((contact) => (this.isRegisteredUser(contact) ? includeRegistered : includeUnregistered))
      .slice(offset, limit > 0 ? offset + limit : undefined);
  }

  searchContacts(query: string): Promise<readonly Contact[]> {
    return this.fetchContacts({ query });
  }

  /** Those who have the app come first. */
  async getSuggestedContacts(limit = MOST_SUGGESTED): Promise<readonly Contact[]> {
    const registered = await this.fetchContacts({ includeUnregistered: false, limit });
    const others = await this.fetchContacts({ includeRegistered: false, limit });
    return [...registered, ...others].slice(0, limit);
  }

  async getContactByMobile(mobile: string): Promise<Contact | undefined> {
    const contacts = await this.getContacts();
    return contacts.find(({ numbers }) => numbers.some(({ number }) => areMobileNumbersEqual(number, mobile)));
  }

  /** Empty for whoever has none, and as long as the contacts can't be read. */
  async getContactImage(name: string): Promise<string> {
    const contacts = await this.getContacts().catch((): readonly Contact[] => []);
    return contacts.find((contact) => contact.name === name)?.imageUrl ?? '';
  }

  async getContactByEmail(email: string): Promise<Contact | undefined> {
    const wanted = normalizeEmail(email);
    if (!wanted) return undefined;
    return (await this.getContacts()).find((contact) => normalizeEmail(contact.email ?? '') === wanted);
  }

  /** Nothing for somebody without the app, who may get it any minute, and while the server can't be reached. */
  getProfile(mobile: string): Promise<ContactProfile | undefined> {
    const digits = cleanseMobileNumber(mobile);
    const known = this.profiles.get(digits);
    if (known) return known;
    const asked = this.askForProfile(digits)
      .catch((cause: unknown) => {
        this.log.debug('profile.failed', {}, cause);
        return undefined;
      })
      .then((profile) => {
        if (!profile) this.profiles.delete(digits);
        return profile;
      });
    this.profiles.set(digits, asked);
    return asked;
  }

  /** With what the server knows of them. A name that the person has given them stays. */
  async resolveContactProfile(contact: Contact): Promise<Contact> {
    const [first] = contact.numbers;
    const profile = first && (await this.getProfile(first.number));
    if (!profile) return contact;
    const { personId, name, imageUrl } = profile;
    return {
      ...contact,
      personId,
      name: (contact.isTyped && name) || contact.name,
      imageUrl: imageUrl ?? contact.imageUrl,
    };
  }

  private async askForProfile(mobile: string): Promise<ContactProfile | undefined> {
    const reply = await this.services.remoteService.call('Persons', 'profile', { mobile });
    const personId = filledText(getValue(reply, 'personId'));
    if (!personId) return undefined;
    const name = cleanName(getText(reply, 'name') ?? '');
    return { personId, name: name || undefined, imageUrl: filledText(getValue(reply, 'image')) };
  }

  private async readPhone(): Promise<readonly PhoneContact[]> {
    if (PermissionStatusUtils.isGranted(await this.getPermissionStatus())) return addressBook.read();
    throw new AppError({ code: SHARING.SHARING_CONTACT_PERMISSION_DENIED, source: Source.VALIDATION });
  }

  private async read(isFresh: boolean): Promise<readonly PhoneContact[]> {
    const isOld = !this.reading || Date.now() - this.reading.since > FRESH_FOR_MS;
    if (isFresh || isOld) this.reading = { since: Date.now(), people: this.readPhone() };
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
