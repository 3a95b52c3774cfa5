import { act, fireEvent, screen } from '@testing-library/react-native';
import type { ZarboRequest } from '@/actions/command/invitation';
import { AppError } from '@/core/errors/appError';
import { NETWORK, Service } from '@/core/errors/codes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { PersonModel } from '@/data/records/person/person';
import { selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import type { InvitationSharer } from './registration/invitation/ZarboStage';
import type { CardRegistrationRequest } from './registrationRequest';
import { Registrations } from './registrations';

// Nothing flies: what is tested here is who may come and go.
jest.mock('@/shared/ui/motion/reducedMotion', () => ({
  isMotionReduced: () => true,
  followReducedMotion: () => () => undefined,
}));

const PHONE = { type: 'mobile', fullNumber: '6581234567', countryCode: '65', number: '81234567' };
const told: string[] = [];
const registerCard = jest.fn();
const acceptCard = jest.fn(async () => undefined);
let host: Registrations;
let stops: Array<() => void>;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  const database = await openTestDatabase();
  database.write(() => {
    for (const id of ['tea', 'ramen']) {
      CardMasterModel.create(database, {
        id,
        name: id,
        features: { managed: true },
        formTemplate: { name: 'contact' },
      });
    }
    PersonModel.create(database, { id: 'p', givenName: 'Mia', familyName: 'Tan', phoneList: [PHONE] });
  });
  registerCard.mockReset().mockResolvedValue({ id: 'new-card' });
  setPartyServices({ cardService: { registerCard, acceptCard } } as unknown as PartyServices);
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  told.length = 0;
  const note = (name: string) => (data: unknown) =>
    void told.push([name, getText(data, 'masterId')].filter(Boolean).join(' '));
  stops = [
    globalEventEmitter.on(Events.CARD_ZARBO_DECLINE, note('declined')),
    globalEventEmitter.on(Events.NAVIGATION_REQUESTED, note('card opened')),
    globalEventEmitter.on(Events.UI_MORPH_COMPLETED, note('landed')),
  ];
  host = new Registrations(() => undefined);
  draw(null, { database });
});
afterEach(() => {
  host.dispose();
  for (const stop of stops) stop();
  jest.useRealTimers();
  standIns.reset();
  NetworkMonitor.cleanup();
  clearPartyServices();
  expect(selectLocks(store.getState())).toEqual([]);
});

const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));
const ask = (masterId: string, more: Partial<CardRegistrationRequest & { sharer: InvitationSharer }> = {}) =>
  act(async () =>
    globalEventEmitter.emit(Events.CARD_REGISTRATION_REQUESTED, {
      ...{ cardId: masterId, masterId, personId: 'p', mode: 'add', trigger: 'test', brand: { name: masterId } },
      ...more,
    }),
  );
const invite = (masterId: string) => {
  const request: ZarboRequest = {
    ...{ cardId: masterId, masterId, personId: 'p', mode: 'add', trigger: 'test', cancelable: false },
    brand: { name: masterId },
  };
  return act(async () => globalEventEmitter.emit(Events.CARD_ZARBO_ACCEPT, request));
};
const press = (name: string) =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole('button', { name }));
  });
const goBack = () => act(async () => void standIns.pressBack());
const isAsked = (brand: string) => screen.queryByRole('header', { name: brand }) !== null;
const isHeld = () => selectLocks(store.getState()).length > 0;
const fill = async () => {
  await act(async () => fireEvent.changeText(screen.getByLabelText('Email'), 'mia@mail.test'));
  await act(async () => fireEvent.press(screen.getByRole('checkbox')));
};

it('never replaces an open form, and opens the one request that waited when it is closed', async () => {
  await ask('tea');
  expect([isAsked('tea'), isHeld()]).toEqual([true, true]);
  await ask('tea');
  await ask('ramen');
  expect([isAsked('tea'), isAsked('ramen')]).toEqual([true, false]);

  await goBack();
  await wait(400);
  expect([isAsked('tea'), isAsked('ramen'), isHeld()]).toEqual([false, true, true]);
  await goBack();
  await wait(400);
  expect([isAsked('ramen'), isHeld(), told]).toEqual([false, false, ['declined tea', 'declined ramen']]);
});

it('takes the way back on an invitation for "later"', async () => {
  await invite('tea');
  expect(screen.getByText("You're invited to join")).toBeTruthy();
  await goBack();
  await goBack();
  await wait(200);
  expect([isHeld(), told]).toEqual([false, ['declined tea']]);
});

it('accepts nothing from whoever has just said "later"', async () => {
  await ask('tea', { initialStage: 'zarbo', sharer: { name: 'Kenji' } });
  await goBack();
  await press('Accept');
  await wait(200);
  expect([acceptCard.mock.calls, isHeld(), told]).toEqual([[], false, ['declined tea']]);
});

it.each([
  { why: 'waits for the network', code: NETWORK.NETWORK_OFFLINE, isOpen: false },
  { why: 'was refused', code: NETWORK.REQUEST_SERVER_ERROR, isOpen: true },
])('leaves the invitation open ($isOpen) when the yes $why', async ({ code, isOpen }) => {
  acceptCard.mockRejectedValueOnce(new AppError({ code }));
  await ask('tea', { initialStage: 'zarbo', sharer: { name: 'Kenji' } });
  await press('Accept');
  await wait(400);
  expect(isHeld()).toBe(isOpen);
  if (isOpen) await goBack();
  await wait(400);
});

it('asks before it drops what was typed, and then sends none of it', async () => {
  await ask('tea');
  await fill();
  await goBack();
  await act(async () => standIns.pressAlertButton('Keep editing'));
  await wait(400);
  expect([isAsked('tea'), told]).toEqual([true, []]);
  await goBack();
  await act(async () => standIns.pressAlertButton('Later'));
  await press('Join as member');
  await wait(400);
  expect([isAsked('tea'), isHeld(), told]).toEqual([false, false, ['declined tea']]);
  expect(registerCard).not.toHaveBeenCalled();
});

it('registers once, and leads to the card once', async () => {
  let answer: (card: object) => void = () => undefined;
  registerCard.mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  await ask('tea');
  await fill();
  await press('Join as member');
  await press('Join as member');
  // Nobody leaves while the brand is being asked.
  await goBack();
  await act(async () => answer({ id: 'new-card' }));
  await wait(1000);
  expect(registerCard.mock.calls).toMatchObject([['tea', 'p', { givenName: 'Mia' }, {}, { deferSync: true }]]);
  expect([isAsked('tea'), isHeld(), told]).toEqual([false, false, ['card opened', 'landed']]);
});

it('lets nobody join a brand whose form is not there yet', async () => {
  await ask('unknown');
  await press('Join as member');
  expect(registerCard).not.toHaveBeenCalled();
});

it('sends nothing without a network, and keeps the form', async () => {
  await NetworkMonitor.initialize();
  await act(async () => standIns.goOffline());
  await ask('tea');
  await press('Join as member');
  expect(screen.getByText('Internet connection needed')).toBeTruthy();
  await act(async () => standIns.goOnline());
  await wait(1000);
  expect([registerCard.mock.calls.length, isAsked('tea')]).toEqual([0, true]);
  await fill();
  await press('Join as member');
  expect(registerCard).toHaveBeenCalledTimes(1);
});

const refusal = (...details: object[]) =>
  new AppError({ code: Service.FORM.FORM_INVALID, details: { responseData: { error: { details } } } });

it.each([
  {
    what: 'at the field that the person sees',
    failure: refusal({ keyword: 'pattern', instancePath: '/email', params: {}, message: 'No' }),
    isToldThere: true,
  },
  {
    what: 'in a dialog when it is about the profile',
    failure: refusal({ keyword: 'required', instancePath: '', params: { missingProperty: 'givenName' } }),
    isToldThere: false,
  },
  { what: 'in a dialog when the server is down', failure: new Error('What?'), isToldThere: false },
])('says what the brand refuses $what, and lets the person try again', async ({ failure, isToldThere }) => {
  registerCard.mockRejectedValueOnce(failure);
  await ask('tea');
  await fill();
  await press('Join as member');
  expect(standIns.shownAlerts).toHaveLength(isToldThere ? 0 : 1);
  expect(screen.queryAllByText(/Please check this entry/)).toHaveLength(isToldThere ? 1 : 0);
  if (!isToldThere) await act(async () => standIns.pressAlertButton('OK'));
  await press('Join as member');
  expect(registerCard).toHaveBeenCalledTimes(2);
});
