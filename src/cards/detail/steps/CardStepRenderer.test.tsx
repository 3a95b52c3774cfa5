import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Row } from '@/data/records/base/rows';
import { CardState } from '@/data/records/cards/card';
import type { StepType } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { CardStepRenderer } from './CardStepRenderer';

let database: Database;
const cardService = { acceptCard: jest.fn(), declineCard: jest.fn(), updateCard: jest.fn(), deleteCard: jest.fn() };
const sharingService = { cancelSharing: jest.fn() };
const contactService = { getContactByMobile: async () => undefined };

beforeEach(async () => {
  await globalI18nManager.init();
  database = await openTestDatabase();
  resetGlobalThrottle();
  jest.resetAllMocks();
  const personService = { getPerson: () => null };
  setPartyServices({ cardService, sharingService, contactService, personService } as unknown as PartyServices);
});
afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

function show(step: StepType, card: Row = {}, master: Row = {}, imageIndex?: number): void {
  givenMaster(database, master);
  givenCard(database, { id: 'c1', ...card });
  draw(
    <NavigationContainer>
      <CardStepRenderer cardId="c1" step={step} imageIndex={imageIndex} />
    </NavigationContainer>,
    { database },
  );
}

const buttons = () =>
  screen.queryAllByRole('button').map(({ props }) => String(props.accessibilityLabel).replace('\u00a0', ' '));
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const price = { commerce: { pricings: [{ name: 'join', price: { value: 60, currency: 'SGD' } }] } };
const gift = (more: Row = {}) => ({
  sharings: [
    {
      id: 's1',
      sourceType: 'card',
      sourceId: 'c1',
      mode: 'transfer',
      recipient: { mobile: '', name: 'Noor' },
      when: {},
      createdAt: new Date(),
    },
  ],
  ...more,
});

it.each<{ step: StepType; card?: Row; master?: Row; why: string; expected: string[] }>([
  { step: 'register', why: 'just sent', expected: ['Accept', 'No, thanks'] },
  { step: 'register', why: 'accepted', card: { when: { accepted: new Date() } }, expected: ['Register'] },
  { step: 'register', why: 'bought', card: { when: { paid: new Date() } }, expected: ['Register'] },
  { step: 'payment', why: 'with a price', master: price, expected: ['Pay S$60.00'] },
  { step: 'payment', why: 'ended', card: { endTime: new Date(0) }, master: price, expected: ['Join again'] },
  { step: 'payment', why: 'without a currency', expected: [] },
  { step: 'share', why: 'to be given', expected: ['Send as a gift', 'Delete card'] },
  {
    step: 'share',
    why: 'on its way',
    card: gift({ state: CardState.TRANSFERRING }),
    expected: ['Take back, Noor', 'Remind, Noor'],
  },
  { step: 'share', why: 'sent from another phone', card: { state: CardState.TRANSFERRING }, expected: [] },
  { step: 'share', why: 'given', card: gift({ state: CardState.TRANSFERRED }), expected: [] },
  { step: 'shareoruse', why: 'to be given or kept', expected: ['Choose who gets it'] },
  { step: 'approval', why: 'waiting', expected: ['Turn on notifications'] },
  { step: 'update', why: 'too new', card: { minAppVersion: '99.0.0' }, expected: ['Update'] },
  { step: 'done', why: 'ready', expected: [] },
])('offers $expected for a card at "$step" that is $why', ({ step, card, master, expected }) => {
  show(step, card, master);
  expect(buttons()).toEqual(expected);
});

it.each([
  { from: 'a friend', card: { sharer: { name: 'Kenji' } }, name: 'Kenji' },
  { from: 'its brand', card: {}, name: 'Café' },
])('says that a card came from $from', ({ card, name }) => {
  show('register', card, { brand: { short: 'Café' } });
  expect(screen.getByText(name)).toBeTruthy();
  expect(screen.getByRole('header', { name: 'A card for you' })).toBeTruthy();
});

it('says who didn’t want the gift that is to be given again', () => {
  const [sent] = (gift().sharings ?? []) as Row[];
  show('share', { sharings: [{ ...sent, when: { declined: new Date() } }] });
  expect(screen.getByText(/^Noor didn't take it/)).toBeTruthy();
});

it('deletes a gift that nobody is to have, once that is confirmed', async () => {
  const asked = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_DELETE_REQUESTED, asked);
  show('share');
  press('Delete card');
  await waitFor(() => expect(standIns.shownAlerts).toHaveLength(1));
  expect(asked).not.toHaveBeenCalled();
  standIns.pressAlertButton('Delete');
  await waitFor(() => expect(asked).toHaveBeenCalledTimes(1));
  asked.mock.calls[0]?.[0].performDelete();
  expect(cardService.deleteCard).toHaveBeenCalledWith('c1');
  stop();
});

it('opens the form of a card that is accepted, also when the brand can not hear of it yet', async () => {
  const asked = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_REGISTRATION_REQUESTED, asked);
  cardService.acceptCard.mockRejectedValue(new Error('offline'));
  show('register');
  await act(async () => press('Accept'));
  stop();
  expect(asked.mock.calls[0]).toMatchObject([{ cardId: 'c1', mode: 'issued', trigger: 'card_detail_accept' }]);
});

it.each([
  { outcome: 'accepted', opened: 1 },
  { outcome: 'recalled', opened: 0 },
])('opens the form of a friend’s card only once it is the person’s: $outcome', async ({ outcome, opened }) => {
  const asked = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_REGISTRATION_REQUESTED, asked);
  cardService.acceptCard.mockResolvedValue({ cardId: 'c1', outcome });
  show('register', { sharer: { name: 'Kenji', sharingId: 's1' } });
  press('Accept');
  expect(asked).not.toHaveBeenCalled();
  // Until the server has answered the yes can be seen, and nobody says no.
  expect(screen.getByRole('button', { name: 'Accept' })).toBeBusy();
  expect(screen.getByRole('button', { name: 'No, thanks' })).toBeDisabled();
  await act(async () => undefined);
  stop();
  expect(asked).toHaveBeenCalledTimes(opened);
});

it('is content with the yes to a gift that has no form', async () => {
  const asked = jest.fn();
  const stop = globalEventEmitter.on(Events.CARD_REGISTRATION_REQUESTED, asked);
  cardService.acceptCard.mockResolvedValue({ cardId: 'c1', outcome: 'accepted' });
  show('register', { sharer: { name: 'Kenji' }, flow: { steps: ['done'], at: -1 } });
  expect(screen.getByText('Accept it to start using it.')).toBeTruthy();
  press('Accept');
  await act(async () => undefined);
  stop();
  expect([cardService.acceptCard.mock.calls, asked.mock.calls]).toEqual([[['c1']], []]);
});

it('saves the chosen face before a card is given away', async () => {
  const order: string[] = [];
  cardService.updateCard.mockImplementation(async () => void order.push('saved'));
  const stop = globalEventEmitter.on(Events.UI_MODAL_SHOW, ({ modalType }) => order.push(modalType));
  show('share', {}, {}, 2);
  press('Send as a gift');
  await waitFor(() => expect(order).toEqual(['saved', 'share']));
  stop();
});

it('takes a gift back once that is confirmed, and says when it can not', async () => {
  let answer = (_: object): void => undefined;
  const answered = new Promise((resolve) => {
    answer = resolve;
  });
  sharingService.cancelSharing.mockReturnValue(answered);
  show('share', gift({ state: CardState.TRANSFERRING }));
  press('Take back, Noor');
  await waitFor(() => expect(standIns.shownAlerts).toHaveLength(1));
  expect(sharingService.cancelSharing).not.toHaveBeenCalled();
  standIns.pressAlertButton('Take back');
  await waitFor(() => expect(screen.getByRole('button', { name: 'Take back, Noor' })).toBeBusy());
  await act(async () => answer({ success: false }));
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ title: translate('sharing.recallFailed') }]));
  expect(sharingService.cancelSharing).toHaveBeenCalledWith('s1');
});
