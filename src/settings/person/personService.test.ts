import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { settled } from '@/core/testing/until';
import type { Address, Email, Phone } from '@/data/records/person/contact';
import type { Person, ProfileImage } from '@/data/records/person/person';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { MultipartForm } from '@/platform/http/types';
import { standIns } from '@/platform/standIns';
import { setDeferredOperations } from '../deferredOperations';
import { createPersonRepositoryService, type PersonRepositoryService } from './personRepository';
import { createPersonService, type PersonService } from './personService';

const email = { id: 'e1', address: 'mei@x.example', type: 'home' } as Email;
const phone = { id: 'n1', fullNumber: '6591234567', type: 'mobile' } as Phone;

let database: Database;
let bus: OrvikEventEmitter;
let repository: PersonRepositoryService;
let service: PersonService;
const call = jest.fn<Promise<unknown>, [string, string, object]>();
const defer = jest.fn(() => 'o1');

beforeEach(async () => {
  standIns.reset();
  call.mockReset().mockResolvedValue({});
  defer.mockClear();
  setDeferredOperations({ add: defer });
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  repository = createPersonRepositoryService(bus);
  service = createPersonService(repository, bus, { call });
});

/** As it is once the server has everything. */
const store = (values: Partial<Person> = {}) =>
  database.write(() =>
    database.create<Person>('Person', {
      id: 'p1',
      createdAt: new Date(0),
      givenName: 'Mei',
      familyName: 'Tan',
      ...values,
    }),
  );
/** What follows an update without being waited for. */

describe('the current person', () => {
  it('is nobody from sign-out to the next sign-in', async () => {
    store({ image: { id: 'i1', original: 'https://x.example/i1.png' } as ProfileImage });
    service.initialize();
    service.initialize();
    expect(service.getPersonId()).toBe('p1');
    await settled();
    expect(standIns.prefetchedImages).toEqual(['https://x.example/i1.png']);
    bus.emit(Events.AUTH_USER_LOGOUT, {});
    expect([service.getPerson(), service.getPersonId()]).toEqual([null, '']);
    bus.emit(Events.PERSON_AUTHENTICATED, { personId: 'p1' });
    expect(service.getPersonId()).toBe('p1');
    service.dispose();
    bus.emit(Events.AUTH_USER_LOGOUT, {});
    expect(service.getPersonId()).toBe('p1');
  });

  it('is read anew when its record has gone', () => {
    const person = store();
    service.initialize();
    database.write(() => database.delete(person));
    expect(service.getPerson()).toBeNull();
    store({ id: 'p2' });
    expect(service.getPersonId()).toBe('p2');
  });
});

describe('creating', () => {
  it('stores what was given, once, and leaves the upload to synchronisation', async () => {
    const person = await service.createPerson({
      givenName: 'Mei',
      familyName: 'Tan',
      phoneList: [{ ...phone, regionCode: 'SG' }],
    });
    expect(person).toMatchObject({ fullName: 'Mei Tan', _delta: expect.arrayContaining(['phoneList']) });
    expect(person.phoneList[0]?.regionCode).toBe('SG');
    await expect(service.createPerson({ givenName: 'May' })).rejects.toThrow('Person already exists');
    expect(call).not.toHaveBeenCalled();
  });

  it.each([
    { data: { givenName: '' }, message: 'givenName is required' },
    { data: { givenName: '123' }, message: 'Given name is invalid (cannot be' },
    { data: { givenName: 'Mei', familyName: '！' }, message: 'Family name is invalid (cannot be' },
    { data: { givenName: 'Mei', emailList: [{}] }, message: 'Valid email is required' },
    { data: { givenName: 'Mei', emailList: [{ address: 'mei@' }] }, message: 'Valid email is required' },
  ])('refuses $data', async ({ data, message }) => {
    await expect(service.createPerson(data)).rejects.toThrow(message);
    expect(repository.getPerson()).toBeNull();
  });
});

describe('updating', () => {
  it.each([
    {
      changes: { familyName: null },
      stored: { familyName: null, fullName: 'Mei' },
      sent: { familyName: '', fullName: 'Mei' },
    },
    { changes: { givenName: '' }, stored: { givenName: 'Mei', fullName: 'Mei Tan' }, sent: { fullName: 'Mei Tan' } },
    {
      changes: { name: { displayAs: 'familygiven' } },
      stored: { fullName: 'Tan Mei' },
      sent: { name: { displayAs: 'familygiven' }, fullName: 'Tan Mei' },
    },
    { changes: { religion: null, gender: null }, stored: { religion: null, gender: null }, sent: { gender: null } },
    {
      changes: { phoneList: [], emailList: [] },
      stored: { emailList: [] },
      sent: { emailList: [], _delta: ['emailList', 'emailList.e1'] },
    },
    {
      changes: { preference: { b: 2 } },
      stored: { _preference: '{"a":1,"b":2}' },
      sent: { preference: { a: 1, b: 2 } },
    },
  ])('stores and sends $changes', async ({ changes, stored, sent }) => {
    store({ religion: 2, gender: 'F', phoneList: [phone], emailList: [email], _preference: '{"a":1}' });
    await service.updatePerson('p1', changes);
    expect(service.getPerson()?.toJSON()).toMatchObject(stored);
    expect(service.getPerson()?.phoneList).toHaveLength(1);
    expect(call.mock.calls).toEqual([['Persons', 'update', expect.objectContaining(sent)]]);
    expect(Object.keys(call.mock.calls[0]?.[2] ?? {})).toHaveLength(Object.keys(sent).length + 1);
  });

  it('completes the entries of contact lists, keeps what is known of them and drops the rest', async () => {
    store();
    const address = { city: 'Singapore', geo: { type: 'Point', coordinates: [103, 1] }, distance: 5 };
    await service.updatePerson('p1', {
      phoneList: [{ fullNumber: '6591234567', regionCode: 'SG' }],
      addressList: [address as unknown as Address],
    });
    expect(service.getPerson()?.toJSON()).toMatchObject({
      phoneList: [{ id: expect.any(String), number: '6591234567', type: 'mobile', regionCode: null }],
      addressList: [{ type: 'home', valid: true, geo: { coordinates: [103, 1] } }],
    });
    expect(call.mock.calls[0]?.[2]).toMatchObject({ addressList: [expect.not.objectContaining({ distance: 5 })] });
    // The next edits pass the stored entries back.
    await service.addAddress({ city: 'Johor' });
    await service.replaceAddress({ id: service.getPerson()?.addressList[1]?.id, city: 'Batam' });
    expect(service.getPerson()?.addressList.map(({ city }) => city)).toEqual(['Singapore', 'Batam']);
  });

  it('takes back entries that the server sent without a kind', async () => {
    store({
      emailList: [{ address: 'a@x.example', type: '' } as Email],
      phoneList: [{ fullNumber: '6591234567' } as Phone],
    });
    const { emailList = [], phoneList = [] } = service.getPerson() ?? {};
    await service.updatePerson('p1', { emailList: [...emailList, email], phoneList });
    expect(service.getPerson()?.toJSON()).toMatchObject({
      emailList: [{ type: 'home' }, email],
      phoneList: [{ type: 'mobile', number: '6591234567' }],
    });
  });

  it('keeps contact lists marked until the server has them, so that its next row does not undo them', async () => {
    const marks = () => service.getPerson()?._delta;
    const answers: Array<(error?: Error) => void> = [];
    call.mockImplementation(
      () => new Promise((resolve, reject) => answers.push((error) => (error ? reject(error) : resolve({})))),
    );
    const answer = async (index: number, error?: Error) => {
      answers[index]?.(error);
      await settled();
    };
    store();
    await service.updatePerson('p1', { emailList: [email] });
    expect(marks()).toEqual(['emailList', 'emailList.e1']);
    await service.updatePerson('p1', { gender: 'F', emailList: [], addressList: [] });
    await answer(0);
    expect(marks()).toEqual(['emailList', 'emailList.e1', 'gender']);
    await answer(1, new Error('offline'));
    expect(marks()).toEqual(['emailList', 'emailList.e1', 'gender']);
    await service.updatePerson('p1', { emailList: [email], addressList: [] });
    await answer(2);
    expect(marks()).toEqual(['gender']);
  });

  it('has a removed picture deleted on the server, too', async () => {
    store({ image: { id: 'i1', original: 'x' } as ProfileImage });
    await service.updatePerson('p1', { image: null });
    expect(service.getPerson()?.image).toBeNull();
    expect(call).toHaveBeenCalledWith('Persons', 'update', { id: 'p1', image: { original: '' } });
    expect(defer).toHaveBeenCalledWith('person_deleteimage', { imageId: 'i1' }, undefined);
  });

  it('sends nothing that the device refused', async () => {
    await expect(service.updatePerson('p1', {})).rejects.toThrow('Person with id p1 not found');
    store();
    await expect(service.updatePerson('p1', { familyName: '--' })).rejects.toThrow('Family name is invalid');
    await expect(service.updatePerson('p1', { emailList: [{ type: 'fax' }] })).rejects.toThrow('Invalid email type');
    expect(call).not.toHaveBeenCalled();
  });
});

describe('the profile picture', () => {
  const picture = (original: string) => ({ image: { original } as ProfileImage });

  it('goes to the server, and its address to the person', async () => {
    store(picture('/tmp/Me.PNG'));
    call.mockResolvedValueOnce({ id: 's1' }).mockResolvedValueOnce({ original: { url: 'https://x.example/s1' } });
    await service.uploadProfileImage({ id: 'i1', original: '/tmp/Me.PNG' });
    const image = new MultipartForm([['image', { uri: 'file:///tmp/Me.PNG', name: 'Me.PNG', type: 'image/png' }]]);
    expect(call.mock.calls).toEqual([
      ['Persons', 'profileImageCreate', { id: 'p1', imageId: 'i1', ownerId: 'p1' }],
      ['Images', 'profileUpload', { id: 's1', image }],
    ]);
    expect(service.getPerson()?.toJSON().image).toEqual({ id: 's1', original: 'https://x.example/s1' });
    expect(standIns.prefetchedImages).toEqual(['https://x.example/s1']);
  });

  it('stays as it was when the upload brings no address', async () => {
    await expect(service.uploadProfileImage({ original: 'a' })).rejects.toThrow('No current person found');
    store(picture('a'));
    await expect(service.uploadProfileImage({})).rejects.toThrow('Image path is required');
    await expect(service.uploadProfileImage({ original: 'a' })).rejects.toThrow('missing remote URL in response');
    expect(service.getPerson()?.image?.original).toBe('a');
  });

  it('is named to the server only by an address that others can open', async () => {
    store();
    await service.updatePerson('p1', { gender: 'f', ...picture('file:///tmp/me.webp') });
    expect(call.mock.calls).toEqual([['Persons', 'update', { id: 'p1', gender: 'f' }]]);
    expect(service.getPerson()?.image?.original).toBe('file:///tmp/me.webp');
  });

  /** The upload of "old", with what the person does while it is on its way. */
  async function uploadWhile(change: () => Promise<unknown>): Promise<void> {
    store(picture('old'));
    call.mockImplementation(async (_group, name) => {
      if (name === 'profileImageCreate') return { id: 's1' };
      if (name !== 'profileUpload') return {};
      if (call.mock.calls.filter(([, other]) => other === name).length === 1) await change();
      return { original: { url: `https://x.example/${call.mock.calls.length}` } };
    });
    await service.uploadProfileImage({ original: 'old' });
  }

  it('is the newest one, also when an older one was still on its way', async () => {
    let newer: Promise<unknown> = Promise.resolve();
    await uploadWhile(async () => {
      await service.updatePerson('p1', picture('new'));
      newer = service.uploadProfileImage({ original: 'new' });
    });
    expect(service.getPerson()?.image?.original).toBe('new');
    await newer;
    const uploads = call.mock.calls.filter(([, name]) => name === 'profileUpload').map(([, , body]) => body);
    expect(JSON.stringify(uploads.at(-1))).toContain('new');
    expect(service.getPerson()?.image?.original).toMatch('https://x.example/');
  });

  it('stays away when it was removed while it was on its way', async () => {
    await uploadWhile(() => service.updatePerson('p1', { image: null }));
    expect(service.getPerson()?.image).toBeNull();
    expect(call.mock.calls.at(-1)).toEqual(['Persons', 'update', { id: 'p1', image: { original: '' } }]);
  });

  it('is deleted by its id', async () => {
    await expect(service.deleteProfileImage('')).rejects.toThrow('imageId is required');
    await service.deleteProfileImage('i1');
    expect(call).toHaveBeenCalledWith('Images', 'profileDelete', { id: 'i1' });
  });
});
