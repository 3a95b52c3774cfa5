import { OrvikEventEmitter } from '@/core/events/bus';
import { openStore } from '@/core/storage/stores';
import { ReceptionStateMachine } from './stateMachine';
import { UserJourney } from './steps';

const store = openStore('reception');
const start = () => new ReceptionStateMachine(new OrvikEventEmitter());

beforeEach(() => store.clearAll());

it('goes on after a restart where the person stood, and refuses steps that do not follow', () => {
  const machine = start();
  expect(machine.transition('PhoneVerification').success).toBe(false);
  expect(machine.transition('PhoneVerification', { phoneNumber: '6591112233' }).success).toBe(true);
  expect(machine.updateState({ phoneNumber: undefined }).success).toBe(false);
  expect(machine.transition('ProfileSetup').success).toBe(false);
  const restarted = start();
  expect(restarted.getCurrentState()).toMatchObject({ currentStep: 'PhoneVerification', phoneNumber: '6591112233' });
  restarted.updateState({ isPhoneVerified: true, userJourney: UserJourney.NEW_USER_WALLET_DISCOVERY });
  expect(restarted.transition('ValueProposition').success).toBe(true);
});

it.each(['{"currentStep":"Somewhere"}', '{"currentStep', '"Start"'])('begins anew after %s', (stored) => {
  store.set('reception-state', stored);
  expect(start().getCurrentState().currentStep).toBe('Start');
});
