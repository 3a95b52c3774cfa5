import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppError } from '@/core/errors/appError';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { getRealmInstance } from '@/data/database/handle';
import { selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { ContactService } from './contactService';
import type { Gift, Receipt, Recipient } from './sharingService';
import { ContactConfirmationDialog } from './sheet/ContactConfirmationDialog';
import { type ShareAnswer, type ShareRequest, showShare } from './showShare';

const CARD: Gift = { type: 'card', id: 'c1', name: 'Club', cardMasterId: 'master-abcdef', modes: ['invite'] };
const TICKET: Gift = { ...CARD, type: 'ticket', id: 't1', modes: ['transfer'] };

const giveAll = async (recipients: readonly Recipient[]): Promise<Receipt[]> => [...recipients];
const share = jest.fn();
/** What is shared already with whoever is asked about. */
let known: object[];
let answers: ShareAnswer[];
let isAllowed: boolean;

async function open(gift: Gift | null, request: Partial<ShareRequest> = {}): Promise<void> {
  const personService = { getPerson: () => ({ id: 'p1', phoneList: [{ fullNumber: '6581234567' }] }) };
  const permissionRepository = {
    checkPermission: async () => ({ status: isAllowed ? 'allowed' : 'blocked' }),
    requestPermission: async () => isAllowed,
    refreshPermissions: async () => [],
  };
  setPartyServices({
    contactService: new ContactService({ personService, permissionRepository } as never),
    permissionRepository,
    personService,
    eventEmitter: globalEventEmitter,
    sharingService: {
      ...{
        findGift: async () => gift,
        findRefusal: async () => undefined,
        shareToMany: share,
        synchronise: () => undefined,
        isOver: false,
      },
      getExistingSharesForRecipient: async () => known,
    },
  } as unknown as PartyServices);
  draw(null, { database: await openTestDatabase() });
  await act(async () => {
    void showShare({ entityType: gift?.type, entityId: gift?.id, ...request, onResult: (one) => answers.push(one) });
  });
}
const press = (role: 'button' | 'checkbox' | 'radio', name: RegExp | string) =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole(role, { name }));
  });
const answered = () => waitFor(() => expect(answers).toHaveLength(1), { timeout: 4000 });

beforeEach(async () => {
  await globalI18nManager.init();
  await NetworkMonitor.initialize();
  standIns.setPermission('contacts', 'granted');
  answers = [];
  known = [];
  isAllowed = true;
  share.mockReset().mockImplementation((_gift, _mode, recipients) => giveAll(recipients));
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

it('invites several people at once, and names those who could not be', async () => {
  share.mockImplementation(async (_gift, _mode, [first, second]) => [
    first,
    { ...second, refusal: 'share_already_have' },
  ]);
  await open(CARD);
  await screen.findByText('Emil Brandt');
  // As quickly as two thumbs can.
  await act(async () => void fireEvent.press(screen.getByRole('checkbox', { name: /Emil Brandt/ })));
  await act(async () => void fireEvent.press(screen.getByRole('checkbox', { name: /Priya Raman/ })));
  await press('button', 'Send to 2 people');
  expect(share).toHaveBeenCalledWith(
    CARD,
    'invite',
    [
      { name: 'Emil Brandt', mobile: '+4915123456789' },
      { name: 'Priya Raman', mobile: '+6591234567' },
    ],
    {},
    '',
  );
  await answered();
  expect(answers).toEqual([{ dismissed: false, data: { success: true, recipientCount: 1 } }]);
  expect(standIns.sharedItems).toMatchObject([{ message: expect.stringMatching(/Club.*\/abcdef$/) }]);
  await waitFor(() =>
    expect(standIns.shownAlerts).toMatchObject([
      { title: 'Sent to Emil Brandt', message: 'Priya Raman already has it' },
    ]),
  );
  expect(selectLocks(store.getState())).toEqual([]);
});

it('gives a ticket to one person, at the number that is chosen, without a further tap', async () => {
  known = [{ id: 's1' }];
  const heard = jest.fn();
  const stop = globalEventEmitter.on(Events.SHARING_NOTIFICATION_SENT, heard);
  await open(TICKET);
  await screen.findByText('Kenji Arai');
  await press('button', /Kenji Arai/);
  await screen.findByText('Send to Kenji Arai?');
  await press('radio', /8111 2222/);
  await press('button', 'Confirm');
  expect(share).toHaveBeenCalledWith(TICKET, 'transfer', [{ name: 'Kenji Arai', mobile: '+6581112222' }], {}, '');
  await answered();
  stop();
  expect(heard.mock.calls).toMatchObject([[{ sharing: { id: 's1' } }]]);
});

it('sends to a number that nobody has stored', async () => {
  await open(CARD);
  await screen.findByText('Emil Brandt');
  await act(async () => fireEvent.changeText(screen.getByLabelText('Name or number'), '9000 1234'));
  await screen.findByText('Not in your contacts');
  await press('checkbox', /9000 1234/);
  await press('button', 'Send to 1 person');
  expect(share).toHaveBeenCalledWith(CARD, 'invite', [{ name: '9000 1234', mobile: '+6590001234' }], {}, '');
  await answered();
});

it('stays open for another try when nobody has got it, and answers once when it is closed', async () => {
  share.mockRejectedValue(new Error('lost'));
  await open(CARD);
  await screen.findByText('Emil Brandt');
  await press('checkbox', /Emil Brandt/);
  await press('button', 'Send to 1 person');
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ title: 'Not sent' }]), { timeout: 3000 });
  await act(async () => standIns.pressAlertButton('OK'));
  expect(answers).toEqual([]);
  await press('button', 'Close');
  await answered();
  expect(answers).toEqual([{ dismissed: true }]);
});

it.each([
  { cause: new AppError({ code: 'network_offline' }), title: /^We don't know yet/, button: 'Try again', tries: 2 },
  { cause: new AppError({ code: 'share_already_have', statusCode: 409 }), title: /^Not sent/, button: 'OK', tries: 1 },
])('says “$title” after “$cause.code”', async ({ cause, title, button, tries }) => {
  share.mockRejectedValue(cause);
  await open(TICKET);
  await screen.findByText('Emil Brandt');
  await press('button', /Emil Brandt/);
  await press('button', 'Confirm');
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ title: expect.stringMatching(title) }]));
  await act(async () => standIns.pressAlertButton(button));
  await waitFor(() => expect(share).toHaveBeenCalledTimes(tries));
});

it('takes a press for the same gift until the person has seen that it arrived', async () => {
  share.mockRejectedValue(new AppError({ code: 'network_offline' }));
  await open(TICKET);
  const answer = async (button: string) => {
    await waitFor(() => expect(standIns.shownAlerts).not.toEqual([]));
    await act(async () => standIns.pressAlertButton(button));
  };
  await screen.findByText('Emil Brandt');
  await press('button', /Emil Brandt/);
  const database = getRealmInstance();
  const recipient = { mobile: '+4915123456789' };
  const arrived = {
    ...{ id: 's1', sourceType: 'ticket', sourceId: TICKET.id, mode: 'subobject' },
    recipient,
    when: {},
    createdAt: new Date(),
  };
  await act(async () => database.write(() => void database.create('Sharing', arrived)));
  await press('button', 'Confirm');
  await answer('Try again');
  await answer('Cancel');
  await screen.findByText(/^Already shared/);
  await press('button', /Emil Brandt/);
  await press('button', 'Confirm');
  await answer('Cancel');
  expect(share.mock.calls.map(([, , , , seen]) => seen)).toEqual(['', '', 's1 false']);
});

it('opens once for two taps, and answers both', async () => {
  await open(CARD);
  const onResult = jest.fn();
  await act(async () => void showShare({ cardId: CARD.id, onResult }));
  await screen.findByText('Emil Brandt');
  await press('button', 'Close');
  await answered();
  expect(onResult.mock.calls).toEqual([answers]);
});

it('tells the outcome also when the sheet was closed meanwhile', async () => {
  let finish: (receipts: Receipt[]) => void = () => undefined;
  share.mockReturnValue(new Promise((resolve) => (finish = resolve)));
  await open(CARD);
  await screen.findByText('Emil Brandt');
  await press('checkbox', /Emil Brandt/);
  await press('button', 'Send to 1 person');
  await press('button', 'Close');
  await act(async () => finish([{ name: 'Emil Brandt', mobile: '+49' }]));
  await answered();
  expect(answers).toMatchObject([{ data: { recipientCount: 1 } }]);
});

it('opens nothing when it is gone, and says so', async () => {
  await open(null);
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ title: expect.stringMatching(/Not sent/) }]));
  await act(async () => standIns.pressAlertButton('OK'));
  await answered();
  expect(answers).toEqual([{ dismissed: true }]);
  expect(screen.queryByLabelText('Name or number')).toBeNull();
});

it('takes a typed number where the contacts are out of reach, but not the person’s own', async () => {
  isAllowed = false;
  await open(CARD);
  await screen.findByText('Show my contacts');
  const type = (text: string) => act(async () => fireEvent.changeText(screen.getByLabelText('Name or number'), text));
  await type('8123 4567');
  await screen.findByText(/share this with yourself/);
  await type('9000 1234');
  await press('checkbox', /9000 1234/);
  expect(screen.queryByText(/your contacts$/i)).toBeNull();
  await press('button', 'Send to 1 person');
  await answered();
});

it('says what is shared, offers all but the person, and asks which number before anything is sent', async () => {
  await open(CARD);
  await screen.findByText('Kenji Arai');
  expect([screen.queryByText('Club'), screen.queryByText('Mira Tan')]).toEqual([expect.anything(), null]);
  await press('checkbox', /Kenji Arai/);
  await screen.findByText("Which of Kenji Arai's numbers?");
  await press('button', 'Cancel');
  expect(screen.queryByRole('button', { name: /Send to/ })).toBeNull();
});

it.each([
  {
    why: 'has yet to take it',
    when: {},
    alert: { title: "Emil Brandt hasn't accepted it yet", button: 'Yes' },
    sent: 1,
  },
  { why: 'took it', when: { accepted: new Date() }, alert: { title: 'Not sent', button: 'OK' }, sent: 0 },
  { why: 'has it from elsewhere', when: null, alert: { title: 'Not sent', button: 'OK' }, sent: 0 },
])('offers to remind a friend only who $why: $sent', async ({ when, alert, sent }) => {
  known = when ? [{ when }] : [];
  share.mockImplementation(async (_gift, _mode, [one]) => [{ ...one, refusal: 'share_already_have' }]);
  await open(CARD);
  await screen.findByText('Emil Brandt');
  await press('checkbox', /Emil Brandt/);
  await press('button', 'Send to 1 person');
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ title: alert.title }]), { timeout: 3000 });
  await act(async () => standIns.pressAlertButton(alert.button));
  await waitFor(() => expect(standIns.sharedItems).toHaveLength(sent));
});

it.each([
  { why: 'asks for a reminder', outcome: { isReminderError: true }, button: 'Yes', answer: { sendReminder: true } },
  { why: 'failed', outcome: {}, button: 'OK', answer: { confirmed: false } },
])('stays with the question while it is sent, and says that it $why', async ({ outcome, button, answer }) => {
  await open(null);
  await act(async () => standIns.pressAlertButton('OK'));
  const contact = { id: 'n', name: 'Noor', numbers: [{ label: 'mobile', number: '+60123456789' }] };
  const onConfirm = async () => ({ success: false, error: 'Noor has it. Remind them?', ...outcome });
  const heard: unknown[] = [];
  await act(async () => {
    void ContactConfirmationDialog.show(contact, { userCountry: 'SG', onConfirm }).then((one) => heard.push(one));
  });
  await press('button', 'Confirm');
  await screen.findByText('Noor has it. Remind them?');
  await press('button', button);
  expect(heard).toMatchObject([answer]);
});
