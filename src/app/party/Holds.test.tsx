import { act, render, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { Holds } from './Holds';

it('covers the app while the person is signed out', () => {
  const cover = () => screen.queryByTestId('splash-overlay');
  render(<Holds />);
  expect(cover()).toBeNull();
  act(() => globalEventEmitter.emit(Events.UI_LOGOUT_STARTED));
  expect(cover()).toBeTruthy();
  act(() => globalEventEmitter.emit(Events.UI_LOGOUT_ENDED));
  expect(cover()).toBeNull();
});
