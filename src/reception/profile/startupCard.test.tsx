import { NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { givenCard, givenMaster } from '@/cards/testing/records';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import {
  clearPartyServices,
  clearReceptionServices,
  getReceptionServices,
  type PartyServices,
  type ReceptionServices,
  setPartyServices,
  setReceptionServices,
} from '@/core/services';
import { openStore } from '@/core/storage/stores';
import { OfferModel } from '@/data/records/offers/offer';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { call } from '@/remote/service';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { type OnboardingHost, OnboardingHostContext } from '../host';
import { ReceptionService } from '../service/receptionService';
import { ProfileSetupScreen } from './ProfileSetupScreen';

jest.mock('@/remote/service', () => ({ call: jest.fn(), setAuthToken: jest.fn() }));

const MIA = { id: 'mia', givenName: 'Mia', gender: 'f', dateList: [{ name: 'birth', year: 1990, month: 4, day: 2 }] };
const server = jest.mocked(call);
const left = jest.fn();
const startParty = jest.fn();
const host: OnboardingHost = {
  startParty,
  loadScreens: () => undefined,
  endEarlierParty: async () => undefined,
  ValueProposition: () => null,
  ProfileSetup: ProfileSetupScreen,
};
let database: Database;
let receptionService: ReceptionService;

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  for (const mock of [server, left, startParty]) mock.mockReset();
  startParty.mockResolvedValue(undefined);
  openStore('reception').clearAll();
  database = await openTestDatabase();
  givenMaster(database, { brand: { short: 'Café' }, features: { managed: true } });
  givenCard(database, { id: 'sent', sharer: { id: 's1', personId: 'kenji', name: 'Kenji' } });
  const eventEmitter = new OrvikEventEmitter();
  eventEmitter.on(Events.RECEPTION_COMPLETED, left);
  receptionService = new ReceptionService(eventEmitter, {
    getAllCapabilities: async () => ({ capabilities: [], errors: [], hasErrors: false }),
  });
  const personService = { getPerson: () => MIA, updatePerson: jest.fn() };
  setReceptionServices({ eventEmitter, receptionService, personService } as unknown as ReceptionServices);
  receptionService.transitionToStep('PhoneVerification', { phoneNumber: '6581234567' });
  const card = { hasStartupCard: true, cardId: 'sent', cardmasterId: 'm1' };
  receptionService.updateState({ ...card, isPhoneVerified: true, userId: 'mia', userJourney: 'new_user_startup_card' });
  receptionService.transitionToStep('CardReveal');
  await open();
});
afterEach(clearReceptionServices);

async function open(): Promise<void> {
  draw(
    <OnboardingHostContext value={host}>
      <NavigationContainer>
        <ProfileSetupScreen />
      </NavigationContainer>
    </OnboardingHostContext>,
    { database },
  );
  await act(async () => undefined);
}

async function press(name: string): Promise<void> {
  const button = await screen.findByRole('button', { name });
  resetGlobalThrottle();
  await act(async () => fireEvent.press(button));
}
const registrations = () => server.mock.calls.filter(([, name]) => name === 'registerIssued').map(([, , body]) => body);

it('makes the newcomer a member, and lets them in also when that fails', async () => {
  server.mockRejectedValue(new Error('down'));
  expect(screen.getByText('Kenji shared a card with you')).toBeTruthy();
  await press('Accept');
  await press('Open my wallet');
  await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
  expect(registrations()).toEqual([
    {
      id: 'sent',
      options: { sharer: 'kenji' },
      profile: {
        ...{ givenName: 'Mia', gender: 'f', mobile: '6581234567', birth: { year: 1990, month: 4, day: 2 } },
        ...{ mobileOptIn: false, emailOptIn: false, policy: true },
      },
    },
  ]);
});

it('speaks of the ticket for which somebody joins', async () => {
  const ticket = { masterId: 'film', personId: 'mia', cardId: 'sent', kind: 'ticket', sharer: { name: 'Kenji' } };
  await act(async () => void database.write(() => OfferModel.create(database, ticket)));
  expect(screen.getByText('A ticket from Kenji is waiting for you')).toBeTruthy();
});

it('leaves a brand behind that does not answer', async () => {
  server.mockReturnValue(new Promise(() => undefined));
  await press('Accept');
  const finish = await screen.findByRole('button', { name: 'Open my wallet' });
  jest.useFakeTimers();
  resetGlobalThrottle();
  fireEvent.press(finish);
  await act(() => jest.advanceTimersByTimeAsync(9000));
  expect(left).not.toHaveBeenCalled();
  await act(() => jest.advanceTimersByTimeAsync(2000));
  jest.useRealTimers();
  expect(left).toHaveBeenCalledTimes(1);
});

it('tells of the card among the rows of the answer, whatever else came with it', async () => {
  const told = jest.fn();
  const { eventEmitter } = getReceptionServices();
  eventEmitter.on(Events.CARD_REGISTER, ({ cardId }) => told(cardId));
  const gift = { _model: 'offer', id: 'gift' };
  server.mockResolvedValue({ sync: [gift, { _model: 'card', id: 'sent', masterId: 'm1', personId: 'mia' }] });
  await receptionService.registerCard('sent', {}, {});
  expect(told.mock.calls).toEqual([['sent']]);
});

it('makes nobody a member twice who has to save once more', async () => {
  server.mockResolvedValue({ sync: [] });
  jest.spyOn(receptionService, 'completeReceptionFlow').mockRejectedValueOnce(new Error('full'));
  await press('Accept');
  await press('Open my wallet');
  await press('OK');
  await press('Open my wallet');
  await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
  expect(registrations()).toHaveLength(1);
});

it('registers no card that its brand has registered already', async () => {
  act(() => void givenCard(database, { id: 'sent', when: { registered: new Date() } }));
  await press('Accept');
  await press('Open my wallet');
  await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
  expect(registrations()).toEqual([]);
});

it('asks for an address after a restart, as soon as there is somebody to search for it', async () => {
  screen.unmount();
  const formTemplate = { name: 'profile', fields: [{ name: 'autoCompleteAddress', order: 9 }] };
  givenMaster(database, { features: { managed: true }, formTemplate });
  receptionService.transitionToStep('ProfileSetup');
  let answer = (): void => undefined;
  startParty.mockReturnValue(
    new Promise<void>((resolve) => {
      answer = resolve;
    }),
  );
  await open();
  expect(screen.queryByText('Form Error')).toBeNull();
  const cardMasterService = { fetchPlacesForNewCard: jest.fn() };
  setPartyServices({ locationService: {}, cardMasterService } as unknown as PartyServices);
  await act(async () => answer());
  expect(cardMasterService.fetchPlacesForNewCard).toHaveBeenCalledWith('sent');
  expect(await screen.findByLabelText(/^Address/)).toBeTruthy();
  clearPartyServices();
});

it('asks no brand for anything when the newcomer says "later"', async () => {
  await press('Later');
  await screen.findByRole('button', { name: 'Open my wallet' });
  // What a restart would go on with: no brand's form, but the card that the brand is told of.
  expect(receptionService.getState()).not.toHaveProperty('cardmasterId');
  expect(receptionService.getState()).toMatchObject({ cardId: 'sent' });
  await press('Open my wallet');
  await waitFor(() => expect(left).toHaveBeenCalledTimes(1));
  expect(registrations()).toEqual([]);
});
