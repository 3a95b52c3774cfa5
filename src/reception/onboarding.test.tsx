import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppError, Source } from '@/core/errors/appError';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearReceptionServices, type ReceptionServices, setReceptionServices } from '@/core/services';
import { openStore } from '@/core/storage/stores';
import { getText } from '@/core/util/objects';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { call } from '@/remote/service';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { type OnboardingHost, OnboardingHostContext } from './host';
import { ReceptionNavigator } from './navigation/ReceptionNavigator';
import type { ReceptionRoute } from './navigation/routes';
import { ProfileSetupScreen } from './profile/ProfileSetupScreen';
import { profileDraft } from './profile/profileDraft';
import { ReceptionService } from './service/receptionService';

jest.mock('@/remote/service', () => ({ call: jest.fn(), setAuthToken: jest.fn() }));
// Nobody tilts the phone here.
jest.mock('@/shared/ui/motion/useGravitySensor', () => ({ useGravitySensor: () => ({ gz: { value: 0 } }) }));

const TOKEN = `x.${btoa(JSON.stringify({ user: { personId: 'mia' } }))}.x`;
const PERSON = {
  id: 'mia',
  givenName: 'Mia',
  gender: 'f',
  dateList: [{ name: 'birth', year: 1990, month: 4, day: 2 }],
};

const server = jest.mocked(call);
const personService = { getPerson: () => PERSON, updatePerson: jest.fn(), createPerson: jest.fn() };
const host: OnboardingHost = {
  startParty: async () => undefined,
  endEarlierParty: jest.fn(),
  loadScreens: () => undefined,
  ValueProposition: () => null,
  ProfileSetup: ProfileSetupScreen,
};
const left = jest.fn();

let database: Database;
let receptionService: ReceptionService;

beforeEach(async () => {
  resetGlobalThrottle();
  for (const mock of [server, left, personService.updatePerson, host.endEarlierParty]) jest.mocked(mock).mockReset();
  openStore('reception').clearAll();
  database = await openTestDatabase();
  await globalI18nManager.init();
  const eventEmitter = new OrvikEventEmitter();
  eventEmitter.on(Events.RECEPTION_COMPLETED, left);
  receptionService = new ReceptionService(eventEmitter, {
    getAllCapabilities: async () => ({ capabilities: [], errors: [], hasErrors: false }),
  });
  setReceptionServices({ eventEmitter, receptionService, personService } as unknown as ReceptionServices);
});
afterEach(() => {
  clearReceptionServices();
  standIns.reset();
});

/** The app as it opens with what onboarding knows by then. */
function open(firstRoute: ReceptionRoute): void {
  draw(
    <OnboardingHostContext value={host}>
      <ReceptionNavigator firstRoute={firstRoute} />
    </OnboardingHostContext>,
    { database },
  );
}

/** Later than the app takes two taps for one. What lies under a dialog is found once that has gone. */
async function press(name: string): Promise<void> {
  const button = await screen.findByRole('button', { name });
  resetGlobalThrottle();
  await act(async () => void fireEvent.press(button));
}

it('asks for another code when the number is changed before the first is sent', async () => {
  let answer = (_reply: object): void => undefined;
  server.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  open('Start');
  const number = await screen.findByLabelText('Mobile number');
  fireEvent.changeText(number, '+6581234567');
  fireEvent.press(screen.getByRole('button', { name: 'Continue' }));
  fireEvent.changeText(number, '+6581234568');
  await act(async () => answer({ verifyToken: 'first' }));
  expect(screen.queryByLabelText('Verification code')).toBeNull();

  server.mockResolvedValueOnce({ verifyToken: 'second' });
  await press('Continue');
  await screen.findByLabelText('Verification code');
  expect(receptionService.getState()).toMatchObject({ phoneNumber: '6581234568', verifyToken: 'second' });
});

describe('the code', () => {
  const field = () => screen.getByLabelText('Verification code');
  const isOnStart = () =>
    screen.queryByLabelText('Mobile number') !== null && screen.queryByLabelText('Verification code') === null;

  beforeEach(() => {
    receptionService.transitionToStep('PhoneVerification', { phoneNumber: '6581234567', verifyToken: 'sent' });
  });

  it('is not sent again when something fails after it was accepted', async () => {
    server.mockResolvedValue({ token: TOKEN, flow: 'login' });
    jest.mocked(host.endEarlierParty).mockRejectedValueOnce(new Error('busy'));
    open('PhoneVerification');
    await act(async () => fireEvent.changeText(field(), '12345'));
    await press('Verify');
    await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
    expect(server.mock.calls.filter(([, name]) => name === 'otpVerify')).toHaveLength(1);
  });

  it('says so when a sent card can not be opened after it', async () => {
    const sync = ['card', 'cardmaster'].map((_model) => ({ _model, id: _model }));
    server.mockResolvedValue({ token: TOKEN, sync });
    jest.mocked(host.endEarlierParty).mockRejectedValueOnce(new Error('busy'));
    open('PhoneVerification');
    await act(async () => fireEvent.changeText(field(), '12345'));
    await screen.findByText(/your card couldn't be opened/);
    expect(receptionService.getState().currentStep).toBe('PhoneVerification');
  });

  it('is typed anew after a wrong one, and goes off by itself again', async () => {
    const wrong = new AppError({ code: 'account_vcode_invalid', source: Source.BACKEND, message: 'wrong' });
    let refuse: (cause: AppError) => void = () => undefined;
    const checked = new Promise<object>((_, reject) => {
      refuse = reject;
    });
    server.mockReturnValueOnce(checked).mockResolvedValue({ token: TOKEN, flow: 'login' });
    open('PhoneVerification');
    await act(async () => fireEvent.changeText(field(), '12345'));
    // Android gives the keyboard back only to an entry that could be edited all the time.
    expect(field().props.editable).not.toBe(false);
    await act(async () => fireEvent.changeText(field(), '1'));
    expect(field().props.value).toBe('12345');
    await act(async () => refuse(wrong));
    expect(screen.getByText(/^That code doesn't match/)).toBeTruthy();
    expect(field().props.value).toBe('');
    await act(async () => fireEvent.changeText(field(), '54321'));
    await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
    expect(server.mock.calls.map(([, , body]) => getText(body, 'code'))).toEqual(['12345', '54321']);
  });

  it('says why no new one comes, and no longer what was wrong with the last', async () => {
    const refuse = (code: string) =>
      server.mockRejectedValueOnce(new AppError({ code, source: Source.BACKEND, message: code }));
    open('PhoneVerification');
    refuse('account_vcode_expired');
    await act(async () => fireEvent.changeText(field(), '12345'));
    expect(screen.getByText('This code has expired. Please ask for a new one.')).toBeTruthy();
    refuse('network_offline');
    await press('Get a new code');
    await press('SMS');
    await screen.findByText(/^You're offline/);
    expect(screen.queryByText(/expired/)).toBeNull();
  });

  it('can be left for the number, also after a restart, but not while it is checked', async () => {
    let refuse = (_cause: Error): void => undefined;
    server.mockReturnValue(
      new Promise((_resolve, reject) => {
        refuse = reject;
      }),
    );
    open('PhoneVerification');
    await act(async () => fireEvent.changeText(field(), '12345'));
    await act(async () => standIns.pressBack());
    expect(isOnStart()).toBe(false);
    await act(async () => refuse(new Error('No network')));
    await act(async () => standIns.pressBack());
    await waitFor(() => expect(isOnStart()).toBe(true));
  });
});

describe('the profile', () => {
  const FINISH = 'Open my wallet';

  beforeEach(() => {
    receptionService.transitionToStep('PhoneVerification', { phoneNumber: '6581234567' });
    receptionService.updateState({
      isPhoneVerified: true,
      userId: 'mia',
      userJourney: 'new_user_wallet_discovery',
    });
    receptionService.transitionToStep('ValueProposition');
    receptionService.transitionToStep('ProfileSetup');
  });

  it('is saved once, however often the button is pressed', async () => {
    open('ProfileSetup');
    const button = await screen.findByRole('button', { name: FINISH });
    // A tap that was meant for the screen before.
    fireEvent.press(button);
    await act(async () => {
      resetGlobalThrottle();
      fireEvent.press(button);
      resetGlobalThrottle();
      fireEvent.press(button);
    });
    await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
    expect(personService.updatePerson).toHaveBeenCalledTimes(1);
  });

  it('is not closed with what has been typed by the back button', async () => {
    open('ProfileSetup');
    await screen.findByRole('button', { name: FINISH });
    expect(standIns.pressBack()).toBe(true);
  });

  it('keeps what has been typed when the app is ended, until it is saved', async () => {
    open('ProfileSetup');
    fireEvent.changeText(await screen.findByLabelText(/^Given name/), 'Mio');
    screen.unmount();
    open('ProfileSetup');
    expect(await screen.findByDisplayValue('Mio')).toBeTruthy();
    await press(FINISH);
    await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
    expect(personService.updatePerson.mock.lastCall).toMatchObject(['mia', { givenName: 'Mio', gender: 'f' }]);
    expect(profileDraft.read()).toBeUndefined();
  });

  it('stays when it could not be saved, and can be saved again', async () => {
    personService.updatePerson.mockRejectedValueOnce(new Error('full'));
    open('ProfileSetup');
    await press(FINISH);
    await press('OK');
    expect(left).not.toHaveBeenCalled();
    await press(FINISH);
    await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
  });
});
