import { act, renderHook } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { accountOperations } from '../operations';
import { useMobileChange } from './useMobileChange';

beforeAll(() => globalI18nManager.init());
afterEach(() => jest.restoreAllMocks());

it('sends no code that is incomplete, and keeps what was typed', async () => {
  jest.spyOn(accountOperations, 'changeMobile').mockResolvedValue({ channel: 'sms' });
  const proof = jest.spyOn(accountOperations, 'verifyChangeMobile');
  const cues: unknown[] = [];
  const stop = globalEventEmitter.on(Events.UI_HAPTIC_FEEDBACK, ({ reason }) => cues.push(reason));
  const { result } = renderHook(() => useMobileChange(() => undefined));
  act(() => result.current.entry.onChange('6591112222'));
  // Without a field that knows the number's range it warns once, and then lets the server decide.
  await act(() => result.current.submitNumber());
  await act(() => result.current.submitNumber());
  act(() => result.current.code.handleChangeText('1234'));
  await act(() => result.current.verify());
  stop();
  expect(result.current).toMatchObject({ error: 'Enter all five digits of the code.', code: { code: '1234' } });
  expect(cues.at(-1)).toBe('invalid_code_format');
  expect(proof).not.toHaveBeenCalled();
});

it('waits for no code of a number that was corrected meanwhile', async () => {
  const answers: Array<() => void> = [];
  const ask = jest.spyOn(accountOperations, 'changeMobile');
  ask.mockImplementation(() => new Promise((resolve) => answers.push(() => resolve({ channel: 'sms' }))));
  const { result } = renderHook(() => useMobileChange(() => undefined));
  const enter = async (number: string) => {
    act(() => result.current.entry.onChange(number));
    await act(() => result.current.submitNumber());
    act(() => void result.current.submitNumber());
  };
  await enter('6591113333');
  await enter('6591114444');
  await act(async () => answers[0]?.());
  expect(result.current).toMatchObject({ mode: 'entry', isBusy: true });
  await act(async () => answers[1]?.());
  expect(result.current).toMatchObject({ mode: 'verification', mobile: '6591114444', isBusy: false });
});
