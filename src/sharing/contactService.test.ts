import { startTestCards } from '@/cards/testing/cardServices';
import { until } from '@/core/testing/until';
import { standIns } from '@/platform/standIns';
import { mobileOf, personId } from '../../tools/backend/world/people';
import { ContactService } from './contactService';

let status: string;
let contacts: ContactService;
let showAs: (fullName: string) => unknown;

beforeEach(async () => {
  const { service: remoteService, backend } = await startTestCards(personId('lina'));
  showAs = (fullName) => backend.records.put({ _model: 'person', id: personId('mira'), fullName }, personId('mira'));
  status = 'allowed';
  standIns.setPermission('contacts', 'granted');
  contacts = new ContactService({
    personService: { getPerson: () => ({ phoneList: [{ fullNumber: '6580000000' }] }) },
    permissionRepository: { checkPermission: async () => ({ status }), requestPermission: async () => true },
    remoteService,
  } as never);
});
afterEach(() => standIns.reset());

it('finds people by what is known of them', async () => {
  const names = async (found: Promise<readonly { name: string }[]>) => (await found).map(({ name }) => name);
  expect(await names(contacts.searchContacts('ri'))).toEqual(['Priya Raman']);
  expect(await names(contacts.searchContacts('Priya@Mail'))).toEqual(['Priya Raman']);
  expect(await names(contacts.fetchContacts({ offset: 1, limit: 2 }))).toEqual(['Grandma', 'Kenji Arai']);
  expect(await contacts.fetchContacts({ includeUnregistered: false })).toEqual([]);
  expect(await contacts.getSuggestedContacts(3)).toHaveLength(3);
  expect(await contacts.getContactByEmail(' Priya@mail.example')).toMatchObject({ givenName: 'Priya' });
  expect(await contacts.getContactByEmail(' ')).toBeUndefined();
  // Noted behind the name, and no part of it.
  expect(await contacts.getContactByMobile('+60123456789')).toMatchObject({ name: 'Noor (gym)', givenName: 'Noor' });
});

it('reads nothing without the permission, and all of it once that is given', async () => {
  status = 'blocked';
  await expect(contacts.getContacts()).rejects.toMatchObject({ code: 'sharing_contact_permission_denied' });
  status = 'allowed';
  expect(await contacts.requestPermissions()).toBe(true);
  await until(async () => (await contacts.getContacts()).length > 0);
});

it('knows those who have the app by what they show of themselves', async () => {
  const stranger = (number: string) => ({ id: 't', name: number, numbers: [{ label: '', number }], isTyped: true });
  const mobile = `+${mobileOf('mira').replace(/\D/g, '')}`;
  showAs('');
  expect(await contacts.resolveContactProfile(stranger(mobile))).toEqual(stranger(mobile));
  // Since a moment ago.
  showAs('Mira Tan');
  expect(await contacts.resolveContactProfile(stranger(mobile))).toMatchObject({
    ...{ name: 'Mira Tan', personId: personId('mira') },
  });
  expect(await contacts.resolveContactProfile({ ...stranger(mobile), name: 'Sis', isTyped: false })).toMatchObject({
    name: 'Sis',
  });
  const nobody = stranger('+6599999999');
  expect(await contacts.resolveContactProfile(nobody)).toEqual(nobody);
});
