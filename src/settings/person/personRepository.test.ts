import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Address, Email, ImportantDate, Phone } from '@/data/records/person/contact';
import type { Person } from '@/data/records/person/person';
import { type PersonContext, PersonContextModel } from '@/data/records/person/personInsights';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Stored } from '@/platform/database/types';
import { createPersonRepositoryService, type PersonRepositoryService } from './personRepository';
import {
  checkRequiredFields,
  isValidEmail,
  validateCulturalRules,
  validatePhone,
  validateProfileData,
} from './personRules';

const phone = { fullNumber: '6591234567', number: '91234567', type: 'mobile' } as Phone;
const email = { address: 'mei@x.example', type: 'home' } as Email;
const address = { city: 'Singapore' } as Address;
const birth = { name: 'birth', year: 1990, month: 3, day: 5 } as ImportantDate;

let database: Database;
let persons: PersonRepositoryService;
let updates: unknown[];

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  persons = createPersonRepositoryService(bus);
  updates = [];
  bus.on(Events.PERSON_UPDATED, (event: unknown) => updates.push(event));
});

/** As it is once the server has everything. */
const store = (values: Partial<Person> = {}): Stored<Person> =>
  database.write(() => database.create<Person>('Person', { id: 'p1', createdAt: new Date(0), ...values }));
const context = (values: Partial<PersonContext>): Stored<PersonContext> =>
  database.write(() => PersonContextModel.create(database, { personId: 'p1', contextData: {}, ...values }));
const contexts = () => [...database.objects<PersonContext>('PersonContext').sorted('contextType')];

describe('writing', () => {
  it('replaces contact lists outside change tracking, and rates the profile anew', async () => {
    store({ givenName: 'Mei', addressList: [address, address] });
    await persons.update('p1', { addressList: [address] });
    expect(persons.getPerson()).toMatchObject({ _delta: [], modifiedAt: null, profileCompleteness: 50 });
    expect(persons.getPerson()?.addressList).toHaveLength(1);
    expect(updates).toMatchObject([{ id: 'p1', changes: {} }]);

    await persons.update('p1', { gender: 'F', emailList: [email] });
    expect(persons.getPerson()).toMatchObject({ _delta: ['gender'], modifiedAt: expect.any(Date) });
    expect(persons.getPerson()?.emailList[0]?.address).toBe(email.address);
  });

  it('has the lists uploaded that did not reach the server, and leaves no trace of the others', () => {
    store({ _delta: ['preference', 'emailList'] });
    const lists = ['emailList', 'phoneList'] as const;
    persons.markWhileSent('p1', lists)(false);
    expect(persons.getPerson()).toMatchObject({ _delta: ['preference', ...lists], modifiedAt: expect.any(Date) });
    database.write(() => Object.assign(persons.getPerson() ?? {}, { modifiedAt: null }));
    persons.markWhileSent('p1', lists)(true);
    expect(persons.getPerson()).toMatchObject({ _delta: ['preference'], modifiedAt: null });
    expect(() => persons.markWhileSent('gone', lists)(false)).not.toThrow();
  });

  it('takes the numbers that the server has proved, also of a person whom it has not sent yet', () => {
    const proved = { id: 'p1', givenName: 'Mei', gender: 'f', phoneList: [phone] as Person['phoneList'] };
    persons.keepVerified(proved);
    expect(persons.getPerson()).toMatchObject({ givenName: 'Mei', _delta: [], lastSyncedAt: expect.any(Date) });
    database.write(() => Object.assign(persons.getPerson() ?? {}, { givenName: 'May', _delta: ['givenName'] }));
    persons.keepVerified({ ...proved, gender: null });
    expect(persons.getPerson()).toMatchObject({ givenName: 'May', gender: null, _delta: ['givenName'] });
  });

  it('tells the steps after an update what the profile was', async () => {
    store({ givenName: 'Mei', phoneList: [phone], dateList: [birth] });
    const operation = { metadata: { from: 'screen' } };
    await persons.update('p1', { givenName: 'May' }, { context: operation });
    expect(operation.metadata).toEqual({
      from: 'screen',
      oldProfileData: {
        givenName: 'Mei',
        familyName: '',
        mobile: phone.fullNumber,
        email: undefined,
        birthday: { year: 1990, month: 3, day: 5 },
      },
    });
  });

  it('rates a profile by what is known', async () => {
    context({ contextType: 'brand' });
    const { id } = await persons.create({ givenName: 'Mei', phoneList: [phone], addressList: [address] });
    expect(persons.getPerson()).toMatchObject({ profileCompleteness: 65, lastUpdated: expect.any(Date) });
    expect(persons.getPerson()?._delta).toEqual(['givenName', 'phoneList', 'addressList']);
    database.write(() => Object.assign(contexts()[0] ?? {}, { personId: id }));
    await persons.update(id, { givenName: 'May' });
    expect(persons.getPerson()?.profileCompleteness).toBe(70);
    await persons.update(id, { gender: '', emailList: [email], dateList: [birth] });
    expect(persons.getPerson()?.profileCompleteness).toBe(100);
  });

  it.each([
    {
      changes: { phoneList: [{ ...phone, type: 'satellite' }] },
      message: /^Invalid phone type: satellite. .*: mobile,/,
    },
    { changes: { emailList: [{ address: 'x' }] }, message: /^Invalid email type: undefined/ },
    { changes: { createdAt: new Date() }, message: 'Cannot update immutable field: createdAt' },
  ])('refuses $changes', async ({ changes, message }) => {
    store();
    await expect(persons.update('p1', changes)).rejects.toThrow(message);
    expect(persons.getPerson()).toMatchObject({ modifiedAt: null, phoneList: [], emailList: [] });
  });
});

describe('finding', () => {
  it('finds the person by address and numbers', async () => {
    expect(persons.getPerson()).toBeNull();
    store({ emailList: [email], phoneList: [{ ...phone, number: '+65 9123 4567' } as Phone] });
    expect((await persons.findByEmail(email.address))?.id).toBe('p1');
    expect(await persons.findByEmail('mei@')).toBeNull();
    expect((await persons.findByPhone('+65 9123 4567'))?.id).toBe('p1');
    expect(await persons.findWithOptions({ phone: phone.fullNumber })).toHaveLength(1);
    expect(await persons.findWithOptions({ offset: 1 })).toEqual([]);
    expect(await persons.checkMobileUniqueness(phone.fullNumber, 'p1')).toBe(true);
    expect(await persons.checkMobileUniqueness(phone.fullNumber, 'p2')).toBe(false);
  });

  it('says what failed', async () => {
    await expect(persons.findByEmail('mei')).rejects.toThrow('Invalid email format');
    await expect(persons.findWithOptions({ email: 'mei' })).rejects.toMatchObject({
      message: 'Failed to query persons',
      cause: { code: 'PERSON_INVALID_EMAIL' },
    });
    database.close();
    expect(persons.getPerson()).toBeNull();
    await expect(persons.findByPhone('1234567890')).rejects.toThrow('Failed to find person by phone');
  });
});

describe('contexts', () => {
  it('replaces those of the given types, or none', async () => {
    context({ contextType: 'brand', isActive: false });
    context({ contextType: 'brand', contextData: { brandAffinities: { a: 1 } } });
    context({ contextType: 'category' });
    const replacement = { contextType: 'brand', contextData: { brandAffinities: { b: 2 } } } as const;
    await expect(
      persons.updatePersonContexts('p1', [replacement, { contextType: 'general', contextData: null }]),
    ).rejects.toMatchObject({ message: 'Failed to update person contexts', cause: expect.any(Error) });
    expect(contexts()).toHaveLength(3);

    await persons.updatePersonContexts('p1', [replacement]);
    expect(contexts().map(({ contextType }) => contextType)).toEqual(['brand', 'category']);
    const [brand] = await persons.getPersonContexts('p1', 'brand');
    expect(brand).toMatchObject({ contextData: replacement.contextData, priority: 1, isActive: true });
  });

  it('lists the active ones, newest first, and drops those that are over, but nothing that the person likes', async () => {
    context({ contextType: 'brand', lastUpdated: new Date(1), expiresAt: new Date(3) });
    context({ contextType: 'general', lastUpdated: new Date(2), expiresAt: new Date(3) });
    context({ contextType: 'general', isActive: false });
    context({ contextType: 'merchant', personId: 'p2', expiresAt: new Date(3) });
    const types = async () => (await persons.getPersonContexts('p1')).map(({ contextType }) => contextType);
    expect(await types()).toEqual(['general', 'brand']);
    expect(await persons.cleanupExpiredContexts('p1')).toBe(1);
    expect(await persons.cleanupExpiredContexts()).toBe(1);
    expect(await types()).toEqual(['brand']);
  });

  it('knows whether the person has some', async () => {
    store();
    expect(await persons.findPersonsWithActiveContexts()).toEqual([]);
    await persons.createContextWithHook('p1', { contextType: 'brand', contextData: { a: 1 } });
    expect(persons.getPerson()?.lastUpdated).toEqual(expect.any(Date));
    await persons.updateContextWithHook(contexts()[0]?.id ?? '', { contextData: { a: 2 } });
    expect((await persons.getPersonContexts('p1'))[0]?.contextData).toEqual({ a: 2 });
    expect(await persons.findPersonsByContextType('brand')).toHaveLength(1);
    expect(await persons.personHasContextType('p1', 'category')).toBe(false);
    await expect(persons.createContextWithHook('p9', { contextType: 'brand', contextData: {} })).rejects.toMatchObject({
      cause: { code: 'PERSON_NOT_FOUND' },
    });
  });
});

describe('rules', () => {
  it.each([
    ['+65 9123 4567', true],
    ['(65) 9123-4567', true],
    ['+376 312 345', true],
    ['12-3', false],
    ['123456789x', false],
    [91234567890, false],
  ])('takes %s for a phone number: %s', (number, isOne) => {
    const check = expect(() => validatePhone(number));
    if (isOne) check.not.toThrow();
    else check.toThrow('Invalid phone number format');
  });

  it.each([
    ['a@b.co', true],
    ['a@b', false],
    ['a b@c.de', false],
    ['a@@b.co', false],
  ])('takes %s for an address: %s', (text, isOne) => {
    expect(isValidEmail(text)).toBe(isOne);
  });

  it('names everything that is wrong with a profile', () => {
    const profile = { givenName: 5, familyName: '123', email: 'x', mobile: '1' };
    expect(validateProfileData(profile).errors.map(({ field }) => field)).toEqual(['givenName', 'email', 'mobile']);
    expect(validateCulturalRules({ ...profile, givenName: 'Mei' })).toMatchObject({
      isValid: false,
      culturalRulesApplied: ['name_format_validation'],
      errors: [{ field: 'familyName', code: 'INVALID_NAME_FORMAT', value: '123' }],
    });
  });

  it('wants a name and a way to reach the person', () => {
    expect(checkRequiredFields({ givenName: ' ' })).toEqual({
      isValid: false,
      missingFields: ['givenName', 'contact_information'],
      conditionalFields: ['emailList', 'phoneList'],
      completionPercentage: 0,
    });
    expect(checkRequiredFields({ givenName: 'Mei', phoneList: [phone] })).toMatchObject({ completionPercentage: 100 });
    expect(() => checkRequiredFields({ givenName: 5 })).toThrow('Failed to check required fields');
  });
});
