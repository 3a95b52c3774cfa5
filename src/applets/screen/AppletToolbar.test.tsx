import { fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { AppletToolbar } from './AppletToolbar';

beforeAll(() => globalI18nManager.init());

it('closes a page at once where there is no way back in it', () => {
  const [onBack, onClose, nothing] = [jest.fn(), jest.fn(), () => undefined];
  const rest = { isScrollable: false, onRefresh: nothing, onHideToolbar: nothing, onHome: nothing };
  draw(<AppletToolbar canGoBack disableBack hideHome onBack={onBack} onClose={onClose} {...rest} />);
  fireEvent.press(screen.getByTestId('applet-toolbar-close'));
  expect([onBack.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 1]);
  expect(screen.queryByTestId('applet-toolbar-home')).toBeNull();
});
