/**
 * The signed-in person for the rest of the app: at hand at once, created after sign-up, edited on
 * the device first and then told to the server, with a profile picture.
 */
import { crashReporter } from '@/core/crash/crashReporter';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { picturePartOf } from '@/core/files/filePart';
import { logger } from '@/core/log/logger';
import { generateId } from '@/core/util/ids';
import { getValue, isObject, type PlainObject } from '@/core/util/objects';
import { isEmail } from '@/core/util/text';
import { Turns } from '@/core/util/turns';
import { isRemoteUrl } from '@/core/util/url';
import { toPlainObject } from '@/data/records/base/stringified';
import type { Address, Email, ImportantDate, Phone } from '@/data/records/person/contact';
import type { Person, PersonName, ProfileImage } from '@/data/records/person/person';
import type { Stored } from '@/platform/database/types';
import { MultipartForm } from '@/platform/http/types';
import { imageCache } from '@/platform/imageCache';
import { deferOperation } from '../deferredOperations';
import { changedEntries, storedLists } from './contactLists';
import { computeFullName, isValidName } from './names';
import { CONTACT_LISTS, type PersonRepositoryService } from './personRepository';

/** What the service asks of the remote service above. */
interface RemoteCalls {
  call(apiPath: string, resource: string, body: PlainObject): Promise<unknown>;
}

interface ContactEntries {
  emailList?: ReadonlyArray<Partial<Email>> | null;
  phoneList?: ReadonlyArray<Partial<Phone>> | null;
  dateList?: ReadonlyArray<Partial<ImportantDate>> | null;
  addressList?: ReadonlyArray<Partial<Address>> | null;
}

type ProfileFields = Partial<
  Pick<Person, 'givenName' | 'familyName' | 'alias' | 'gender' | 'ethnicity' | 'religion' | 'registeredAt'>
>;

/** An absent member stays as it is; null clears it, where it can be cleared. */
export interface PersonChanges extends ProfileFields, ContactEntries {
  preference?: PlainObject | null;
  name?: Partial<PersonName> | null;
  image?: Partial<ProfileImage> | null;
}

export interface NewPerson extends PersonChanges {
  id?: string;
  fullName?: string;
}

const FORBIDDEN_NAME = 'is invalid (cannot be symbol-only, emoji-only, number-only, or contain Chinese punctuation)';
/** Null clears them. */
const CLEARABLE_FIELDS = ['familyName', 'alias', 'gender', 'ethnicity', 'religion', 'image'] as const;

const log = logger('PersonService');

function requireValidNames({ givenName, familyName }: PersonChanges): void {
  if (givenName && !isValidName(givenName)) throw new Error(`Given name ${FORBIDDEN_NAME}`);
  if (familyName && !isValidName(familyName)) throw new Error(`Family name ${FORBIDDEN_NAME}`);
}

function requireNewPerson(data: NewPerson): void {
  if (!data.givenName) throw new Error('givenName is required');
  requireValidNames(data);
  const [email] = data.emailList ?? [];
  if (email && !(email.address && isEmail(email.address))) throw new Error('Valid email is required');
}

/** What the changes mean for the stored record. */
function localChangesOf(person: Person, changes: PersonChanges): PlainObject {
  const { givenName, familyName, alias, name, preference, registeredAt } = changes;
  const { emailList, addressList, phoneList, dateList } = changes;
  const isRenamed = [givenName, familyName, alias, name?.displayAs].some((part) => part !== undefined);
  const cleared = CLEARABLE_FIELDS.filter((field) => changes[field] !== undefined);
  return {
    ...Object.fromEntries(cleared.map((field) => [field, changes[field]])),
    ...(givenName && { givenName }),
    ...(preference && { preference: { ...(isObject(person.preference) && person.preference), ...preference } }),
    ...(name && { name: { ...toPlainObject(person.name), ...name } }),
    ...(registeredAt && { registeredAt }),
    ...(emailList && { emailList: storedLists.emailList(emailList) }),
    ...(addressList && { addressList: storedLists.addressList(addressList) }),
    // A person keeps a number and a birthday: an empty list comes from a screen that shows none.
    ...(phoneList?.length && { phoneList: storedLists.phoneList(phoneList) }),
    ...(dateList?.length && { dateList: storedLists.dateList(dateList) }),
    ...(isRenamed && {
      fullName: computeFullName(
        givenName || person.givenName,
        familyName === undefined ? person.familyName : familyName,
        alias === undefined ? person.alias : alias,
        name?.displayAs ?? person.name?.displayAs,
      ),
    }),
  };
}

/** The server clears texts by empty ones, and knows no way to clear the numbers. */
const CLEARED_ON_SERVER: PlainObject = {
  image: { original: '' },
  familyName: '',
  alias: '',
  ethnicity: undefined,
  religion: undefined,
};

/** A picture that is still a file of this phone means nothing anywhere else: its upload tells the server. */
const isOnPhoneOnly = (image: unknown): boolean => isObject(image) && !isRemoteUrl(String(image.original));

const serverChangesOf = (local: PlainObject): PlainObject =>
  Object.fromEntries(
    Object.entries(local)
      .filter(([field, value]) => field !== 'image' || !isOnPhoneOnly(value))
      .map(([field, value]) => [field, value === null && field in CLEARED_ON_SERVER ? CLEARED_ON_SERVER[field] : value])
      .filter(([, value]) => value !== undefined),
  );

export class PersonService {
  /** The live record. */
  private currentPerson: Stored<Person> | null = null;
  private isSignedOut = false;
  private lastUpload: Promise<unknown> = Promise.resolve();
  private readonly turns = new Turns();
  private subscriptions: ReadonlyArray<() => void> = [];

  constructor(
    private readonly personRepository: PersonRepositoryService,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: RemoteCalls,
  ) {}

  initialize(): void {
    if (this.subscriptions.length) return;
    this.meetPerson();
    const follow = (event: string, handler: () => void) => this.eventEmitter.on(event, handler, 'PersonService');
    this.subscriptions = [
      follow(Events.PERSON_CREATED, this.meetPerson),
      follow(Events.PERSON_CREATED_RECEPTION, this.meetPerson),
      follow(Events.PERSON_AUTHENTICATED, () => {
        this.isSignedOut = false;
        this.meetPerson();
      }),
      follow(Events.AUTH_USER_LOGOUT, () => {
        this.isSignedOut = true;
        this.currentPerson = null;
        crashReporter.clearUser();
      }),
    ];
  }

  dispose(): void {
    for (const unsubscribe of this.subscriptions) unsubscribe();
    this.subscriptions = [];
    this.currentPerson = null;
  }

  /** Null before sign-in and from sign-out on, while the record may still be stored. */
  getPerson(): Stored<Person> | null {
    if (this.isSignedOut) return null;
    // The record may have gone, or its database may have been closed and opened anew.
    if (!this.currentPerson?.isValid()) this.currentPerson = this.personRepository.getPerson();
    return this.currentPerson;
  }

  getPersonId(): string {
    return this.getPerson()?.id ?? '';
  }

  /** Only on the device: synchronisation brings the new person to the server. */
  createPerson(data: NewPerson): Promise<Stored<Person>> {
    return reported('createPerson failed', async () => {
      requireNewPerson(data);
      if (this.personRepository.getPerson()) {
        throw new Error('Person already exists. Use updatePerson() to modify existing person.');
      }
      const { givenName, familyName, alias, name } = data;
      const fullName = data.fullName ?? computeFullName(givenName, familyName, alias, name?.displayAs);
      await this.personRepository.create({ ...data, fullName });
      return this.reread('Failed to retrieve created person');
    });
  }

  /** Returns once the device has the changes; the server is told behind the caller's back. */
  updatePerson(id: string, changes: PersonChanges): Promise<Stored<Person>> {
    return reported('updatePerson failed', async () => {
      const person = this.personRepository.getPerson();
      if (!person) throw new Error(`Person with id ${id} not found`);
      requireValidNames(changes);
      const local = localChangesOf(person, changes);
      const removedImageId = changes.image === null ? person.image?.id : undefined;
      const before = toPlainObject<Person>(person);
      await this.personRepository.update(id, local);
      if (removedImageId) deferOperation('person_deleteimage', { imageId: removedImageId });
      const updated = this.reread('Failed to retrieve updated person');
      this.tellServer(id, local, before).catch((cause) => log.warn('Marks of contact lists not kept', {}, cause));
      return updated;
    });
  }

  addAddress(address: Partial<Address>): Promise<void> {
    return this.changeAddresses((known) => [...known, address]);
  }

  /** The one with the same id. */
  replaceAddress(address: Partial<Address>): Promise<void> {
    return this.changeAddresses((known) => known.map((other) => (other.id === address.id ? address : other)));
  }

  private async changeAddresses(
    change: (known: ReadonlyArray<Partial<Address>>) => ReadonlyArray<Partial<Address>>,
  ): Promise<void> {
    const person = this.getPerson();
    if (!person) throw new Error('No current person found');
    await this.updatePerson(person.id, { addressList: change(person.addressList.map(toPlainObject)) });
  }

  /**
   * `original` is a path or address of a file on the phone. Pictures go up one after the other, so that the last one
   * chosen is the last one that the server gets.
   */
  uploadProfileImage({ id, original }: Partial<ProfileImage>): Promise<void> {
    const upload = this.lastUpload.then(() =>
      reported('uploadProfileImage failed', () => this.uploadPicture(id ?? generateId(), original)),
    );
    this.lastUpload = upload.catch(() => undefined);
    return upload;
  }

  private async uploadPicture(imageId: string, original: string | null | undefined): Promise<void> {
    if (!original) throw new Error('Image path is required');
    const personId = this.personRepository.getPerson()?.id;
    if (!personId) throw new Error('No current person found');
    const isShown = () => this.personRepository.getPerson()?.image?.original === original;
    if (!isShown()) return;
    const created = await this.remoteService.call('Persons', 'profileImageCreate', {
      id: personId,
      imageId,
      ownerId: personId,
    });
    const id = getValue(created, 'id');
    const reply = await this.remoteService.call('Images', 'profileUpload', {
      id,
      image: new MultipartForm([['image', picturePartOf(original)]]),
    });
    const url = getValue(reply, 'original.url');
    if (typeof url !== 'string' || !url) throw new Error('Upload failed: missing remote URL in response');
    if (isShown()) {
      void imageCache.prefetch(url, { profile: 'web' });
      await this.personRepository.update(personId, { image: { id, original: url } });
      return;
    }
    // Removed meanwhile, which the server had heard before the picture came.
    if (!this.personRepository.getPerson()?.image?.original) {
      await this.remoteService.call('Persons', 'update', { id: personId, image: CLEARED_ON_SERVER.image });
    }
  }

  async deleteProfileImage(imageId: string): Promise<void> {
    if (!imageId) throw new Error('imageId is required');
    await reported('deleteProfileImage failed', () =>
      this.remoteService.call('Images', 'profileDelete', { id: imageId }),
    );
  }

  private readonly meetPerson = (): void => {
    this.currentPerson = this.personRepository.getPerson();
    if (!this.currentPerson) return;
    const { id, givenName, familyName, image } = this.currentPerson;
    if (image?.original) void imageCache.prefetch(image.original, { profile: 'web' });
    crashReporter.setUser(id, givenName || familyName || undefined);
  };

  private reread(failure: string): Stored<Person> {
    this.currentPerson = this.personRepository.getPerson();
    if (!this.currentPerson) throw new Error(failure);
    return this.currentPerson;
  }

  private async tellServer(id: string, local: PlainObject, before: Person): Promise<void> {
    // The other fields are marked as changed already.
    const changes = CONTACT_LISTS.flatMap((list) => (list in local ? changedEntries(list, before, local) : []));
    const settle = this.personRepository.markWhileSent(id, changes);
    // Another phone may have changed other entries, which this one has not heard of.
    const body = { id, ...serverChangesOf(local), ...(changes.length > 0 && { _delta: changes }) };
    const tell = async (): Promise<boolean> => {
      if (this.isSignedOut) return false;
      await this.remoteService.call('Persons', 'update', body);
      return true;
    };
    // One after the other: an older value that arrives last would stay.
    const hasArrived = await this.turns.take(id, tell).catch((cause: unknown) => {
      log.warn('Person PATCH failed (non-fatal)', {}, cause);
      return false;
    });
    settle(hasArrived);
  }
}

async function reported<T>(failure: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    log.warn(failure, {}, cause);
    throw cause;
  }
}

export const createPersonService = (
  personRepository: PersonRepositoryService,
  eventEmitter: EventBus,
  remoteService: RemoteCalls,
): PersonService => new PersonService(personRepository, eventEmitter, remoteService);

declare module '@/core/services' {
  interface PartyServices {
    personService: PersonService;
  }
  interface ReceptionServices {
    personService: PersonService;
  }
}
