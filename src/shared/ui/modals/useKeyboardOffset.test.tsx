import { act, renderHook } from '@testing-library/react-native';
import { KeyboardEvents } from 'react-native-keyboard-controller';
import { useKeyboardOffset } from './useKeyboardOffset';

it('follows the keyboard also on a phone that tells of it only afterwards', () => {
  const { result } = renderHook(useKeyboardOffset);
  const tell = (told: string, height: number) => {
    const listeners = jest.mocked(KeyboardEvents.addListener).mock.calls.filter(([name]) => name === told);
    act(() => {
      for (const [, listener] of listeners) listener({ height, duration: 0 } as Parameters<typeof listener>[0]);
      jest.advanceTimersByTime(1000);
    });
    return result.current.value;
  };
  jest.useFakeTimers();
  expect([tell('keyboardDidShow', 300), tell('keyboardDidHide', 300)]).toEqual([300, 0]);
  expect([tell('keyboardWillShow', 280), tell('keyboardWillHide', 280)]).toEqual([280, 0]);
  jest.useRealTimers();
});
