import { act, render } from '@testing-library/react-native';
import { DateWheel } from './index.ios';

const mockWheel = jest.fn((_props: object) => null);
jest.mock('expo', () => ({
  requireOptionalNativeModule: () => ({}),
  requireNativeView: () => (props: object) => mockWheel(props),
}));

it('speaks of days, which mean the same to the system whenever clocks were changed', async () => {
  if (!DateWheel) throw new Error('No wheel');
  const onChange = jest.fn();
  render(<DateWheel mode="date" date={new Date(1980, 0, 5)} locale="en" isDark onChange={onChange} />);
  const [shown] = mockWheel.mock.calls.at(-1) ?? [];
  expect(shown).toMatchObject({ date: { year: 1980, month: 1, day: 5, hour: 0, minute: 0 } });
  const { onDateChange } = shown as { onDateChange: (event: object) => void };
  await act(async () => onDateChange({ nativeEvent: { year: 1979, month: 12, day: 31, hour: 0, minute: 0 } }));
  expect(onChange).toHaveBeenCalledWith(new Date(1979, 11, 31));
});
