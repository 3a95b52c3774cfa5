import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openStore } from '@/core/storage/stores';
import { ReceptionStateMachine } from './stateMachine';
import { UserJourney } from './steps';

const store = openStore('reception');
const told = jest.fn();
function start(): ReceptionStateMachine {
  const bus = new OrvikEventEmitter();
  bus.on(Events.RECEPTION_STATE_RESET, told);
  const machine = new ReceptionStateMachine(bus);
  machine.initialize();
  return machine;
}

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
  expect([restarted.getNextSteps(), restarted.areRequirementsMet('Complete')]).toEqual([['ValueProposition'], false]);
  expect(restarted.transition('ValueProposition').success).toBe(true);
});

it('keeps the chosen country through a restart, and says what a step lacks', () => {
  const machine = start();
  expect(machine.getPreferences()).toEqual({ lastSelectedCountry: null, lastCallingCode: null });
  machine.updatePreferences({ lastSelectedCountry: 'MY' });
  expect(start().getPreferences()).toEqual({ lastSelectedCountry: 'MY', lastCallingCode: null });
  const state = { ...machine.getCurrentState(), currentStep: 'CardReveal', phoneNumber: '65' } as const;
  expect(machine.validateState({ ...state, isPhoneVerified: true })).toEqual({
    isValid: false,
    errors: [
      'Missing required field for CardReveal: hasStartupCard',
      'Card reveal step requires hasStartupCard to be true',
    ],
  });
});

it('begins anew with a record that came to its end, and breaks out when it finds one again and again', () => {
  const machine = start();
  const answers = [1, 2, 3, 4].map(() => {
    machine.clearInstanceState();
    machine.initialize({ currentStep: 'Complete' });
    const change = machine.transition('PhoneVerification', { phoneNumber: '65' });
    return change.success || change.error;
  });
  expect(answers.slice(0, 3).every((answer) => /Please retry/.test(String(answer)))).toBe(true);
  expect(answers[3]).toMatch(/^Invalid transition from Complete/);
  expect(told.mock.calls).toMatchObject([[{ reason: 'circuit_breaker_triggered', attempts: 3 }]]);
  expect(machine.transition('PhoneVerification', { phoneNumber: '65' }).success).toBe(true);
});

it.each(['{"currentStep":"Somewhere"}', '{"currentStep', '"Start"'])('begins anew after %s', (stored) => {
  store.set('reception-state', stored);
  expect(start().getCurrentState().currentStep).toBe('Start');
});
