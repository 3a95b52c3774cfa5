import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { refuse } from '@/location/spots/checkInResult';
import { SpotErrorCode } from '@/location/spots/types';
import { standIns } from '@/platform/standIns';
import type { Asker } from '../../asker';
import { nestedActions, runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import type { Arrivals } from './arrival';
import { EngageActionCommand } from './engageCommand';
import type { Ticket } from './ticketCheckIn';

let wallet: TestWallet;
let command: EngageActionCommand;
let tickets: Ticket[];
const actionService = { start: jest.fn(async () => undefined) };
const offerService = { redeemOffer: jest.fn(async () => undefined) };
const engageService = {
  queueEngage: jest.fn(),
  isEngaging: () => false,
  nextEngage: jest.fn(async (): Promise<unknown> => ({ success: false, reason: 'NO_ENGAGEMENT_AVAILABLE' })),
};
const checkIn = jest.fn<ReturnType<Arrivals['checkIn']>, unknown[]>();
const getActiveSessionsByCard = jest.fn<ReturnType<Arrivals['getActiveSessionsByCard']>, unknown[]>();

beforeEach(async () => {
  jest.clearAllMocks();
  checkIn.mockResolvedValue({ ...refuse([]), success: true });
  getActiveSessionsByCard.mockResolvedValue([]);
  tickets = [];
  wallet = await openWallet();
  wallet.addCard('c1', 'cafe');
  command = new EngageActionCommand(() => ({
    ...wallet.services,
    spotSessionManager: { ...wallet.services.spotSessionManager, checkIn, getActiveSessionsByCard },
    offerRepository: { findActiveTickets: async () => tickets },
    ...{ actionService, offerService, engageService },
  }));
});
afterEach(() => standIns.reset());

const onCard = { cardId: 'c1' };

describe('a question', () => {
  const step = { object: 'offer', action: 'redeem' };
  const choose = (event: string, answer: object) =>
    wallet.bus.on(event, (request: { onResult?: (answer: object) => void }) => request.onResult?.(answer));

  it.each([
    ['dialog', { message: 'Go?', buttons: [{ text: 'No' }, { text: 'Yes', actions: [step] }] }, { actions: [step] }],
    ['dialog', { message: 'Go?', buttons: [{ text: 'No' }, { text: 'Yes', action: step }] }, step],
    ['optionsdialog', { options: [{ title: 'No' }, { title: 'Yes', action: step }] }, step],
  ])('of %s leads on after it has answered', async (action, data, follow) => {
    choose(Events.UI_DIALOG_SHOW, { buttonIndex: 1, buttonText: 'Yes', dismissed: false });
    choose(Events.UI_OPTIONS_DIALOG_SHOW, { selectedIndex: 1, dismissed: false });
    expect(await runCommand(command, action, data, onCard)).toMatchObject({
      success: true,
      data: { selectedIndex: 1 },
    });
    expect(actionService.start).toHaveBeenCalledWith(
      { data: {}, ...follow },
      expect.objectContaining({ card: expect.anything() }),
    );
  });

  it('without buttons waits for nobody, and shows no placeholder', async () => {
    expect(await runCommand(command, 'dialog', { message: 'Hi {{spot.name}}' })).toEqual({
      success: true,
      data: { dispatched: true },
    });
    expect(wallet.heard(Events.UI_DIALOG_SHOW)).toMatchObject([{ message: 'Hi ' }]);
  });

  it('that is closed leads nowhere', async () => {
    choose(Events.UI_DIALOG_SHOW, { dismissed: true });
    const result = await runCommand(command, 'dialog', { message: 'Go?', buttons: [{ text: 'Yes', action: step }] });
    expect(result.data).toMatchObject({ selectedIndex: null, dismissed: true });
    expect(actionService.start).not.toHaveBeenCalled();
  });
});

describe('at the door', () => {
  const spot = { placeId: 'p1', resourceId: 'gate' };
  const ticket = (through: string) => ({ spot, ticket: { masterIds: ['show'], through } });
  const checkin = { startTime: new Date().toISOString(), resourceId: 'hall' };
  const valid = (id: string): Ticket => ({ id, cardId: 'c1', bookingId: 'b', checkin });

  it.each([
    ['nobody asks for a ticket', { spot }, { mode: 'plain' }, { cardId: 'c1', spot }],
    ['there is none', ticket('qrcode'), { mode: 'guest' }, { cardId: 'c1', mode: 'guest', spot }],
  ])('the person is a guest when %s', async (_name, data, answer, event) => {
    expect(await runCommand(command, 'checkin', data, onCard)).toMatchObject({ data: { checkedIn: true, ...answer } });
    expect(wallet.heard(Events.WIDGET_CHECKIN)).toEqual([event]);
  });

  it('redeems the one ticket, and shows it', async () => {
    tickets = [valid('t1')];
    const result = await runCommand(command, 'checkin', ticket('nfc'), onCard);
    expect(result.data).toMatchObject({ mode: 'ticket-auto', ticketIds: ['t1'] });
    expect(offerService.redeemOffer).toHaveBeenCalledWith('t1', 'anna', expect.objectContaining({ channel: 'nfc' }));
    expect(wallet.heard(Events.WIDGET_CHECKIN)).toMatchObject([{ mode: 'attendee', spot: { resourceId: 'hall' } }]);
    expect(engageService.queueEngage).toHaveBeenCalledWith(expect.objectContaining({ engageId: 'checkin_t1' }));
    expect(engageService.nextEngage).not.toHaveBeenCalled();
    await until(() => engageService.nextEngage.mock.calls.length);
    expect(engageService.nextEngage).toHaveBeenCalledTimes(1);
  });

  it.each<{ word: string; asker: Asker; isAuthorized: boolean }>([
    { word: 'a code at the door', asker: { open: 'code' }, isAuthorized: true },
    { word: 'a page', asker: { page: 'cafe' }, isAuthorized: false },
    { word: 'a code of earlier', asker: { isKept: true }, isAuthorized: false },
    { word: 'a widget', asker: {}, isAuthorized: false },
  ])('lets in without the server on the word of $word: $isAuthorized', async ({ asker, isAuthorized }) => {
    tickets = [valid('t1')];
    await runCommand(command, 'checkin', ticket('qrcode'), { ...onCard, asker });
    expect(offerService.redeemOffer).toHaveBeenCalledWith('t1', 'anna', expect.objectContaining({ isAuthorized }));
  });

  it('leaves the ticket to the person for a link, which is no door', async () => {
    tickets = [valid('t1')];
    expect(
      await runCommand(command, 'checkin', ticket('qrcode'), { ...onCard, asker: { open: 'link' } }),
    ).toMatchObject({ success: true });
    expect(engageService.queueEngage).toHaveBeenCalledWith(expect.objectContaining({ engageId: 'checkin_t1' }));
    expect(offerService.redeemOffer).not.toHaveBeenCalled();
  });

  it('lets no page use the ticket of another brand, whichever card it names', async () => {
    tickets = [valid('t1')];
    const asker = { page: 'bank' };
    const result = await runCommand(command, 'checkin', { ...ticket('nfc'), cardId: 'nobody' }, { asker });
    expect(result).toMatchObject({ data: { mode: 'guest' } });
    expect([offerService.redeemOffer, engageService.queueEngage].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  });

  it('leaves those at their table who are there already', async () => {
    getActiveSessionsByCard.mockResolvedValue([{ spot: { placeId: 'p1' } }]);
    expect(await runCommand(command, 'checkin', { spot }, onCard)).toMatchObject({ data: { checkedIn: true } });
    expect(checkIn).not.toHaveBeenCalled();
  });

  it.each([
    ['there are several', 'qrcode', () => tickets.push(valid('t1'), valid('t2')), ['t1', 't2']],
    ['it was no code at the door', 'link', () => tickets.push(valid('t1')), ['t1']],
    [
      'redeeming fails',
      'nfc',
      () => {
        tickets.push(valid('t1'));
        offerService.redeemOffer.mockRejectedValueOnce(new Error('Used'));
      },
      ['t1'],
    ],
  ])('lets the person choose when %s', async (_name, through, prepare, ticketIds) => {
    prepare();
    const result = await runCommand(command, 'checkin', ticket(through), onCard);
    expect(result.data).toMatchObject({ mode: 'ticket-carousel', ticketIds });
    expect(engageService.nextEngage).toHaveBeenCalledTimes(1);
  });

  it('says so when the spot refuses', async () => {
    const errors = [{ code: SpotErrorCode.GPS_OUT_OF_RANGE, message: 'Too far away' }];
    checkIn.mockResolvedValueOnce(refuse(errors));
    expect(await runCommand(command, 'checkin', { spot }, onCard)).toMatchObject({
      success: false,
      error: { code: 'CHECKIN_ERROR', message: 'Checkin failed: Too far away' },
      uiActions: [{ type: 'dialog' }],
    });
    expect(wallet.heard(Events.WIDGET_CHECKIN)).toEqual([]);
  });

  it('takes a ticket at a place that the phone does not know', async () => {
    tickets = [valid('t1')];
    const errors = [{ code: SpotErrorCode.PLACE_NOT_FOUND, message: 'Place p1 not found' }];
    checkIn.mockResolvedValueOnce(refuse(errors));
    const result = await runCommand(command, 'checkin', ticket('qrcode'), onCard);
    expect(result.data).toMatchObject({ mode: 'ticket-auto', checkedIn: false });
  });
});

it('asks for a rating in its own words where there is no store', async () => {
  expect(await runCommand(command, 'rateapp')).toMatchObject({ data: { native: false, fallback: true } });
  expect(wallet.heard(Events.ENGAGEMENT_READY)).toMatchObject([{ type: 'rateapp' }]);
  standIns.offerStoreReview();
  expect(await runCommand(command, 'rateapp')).toMatchObject({ data: { native: true } });
  expect(wallet.heard(Events.ENGAGEMENT_READY)).toHaveLength(1);
});

it('runs another action, and says when that has to wait', async () => {
  const data = { deferred: true, masterId: 'm' };
  nestedActions.execute.mockResolvedValueOnce({ success: true, data, uiActions: [] });
  const result = await runCommand(command, 'action', { object: 'offer', action: 'redeem', data: { id: 'o' } }, onCard);
  expect(result.data).toEqual({ nestedAction: 'offer.redeem', result: data, deferred: true });
});

it('says who wants the camera, and where to go with it', async () => {
  const [asker, resumeAction] = [{ page: 'cafe' }, { payload: { url: 'orvik://scan/code' } }];
  await runCommand(command, 'primer', { permission: 'camera', resumeAction }, { asker });
  expect(wallet.heard(Events.ENGAGEMENT_READY)).toMatchObject([{ permission: 'camera', resumeAction, asker }]);
});

it.each([
  ['dialog', {}],
  ['checkin', {}],
  ['primer', { permission: 'contacts' }],
  ['optionsdialog', { options: 'a' }],
])('refuses a %s of %j', async (action, data) => {
  expect(await runCommand(command, action, data)).toMatchObject({
    success: false,
    error: { code: 'VALIDATION_ERROR' },
  });
});
