import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';
import { BackButton } from './BackButton';
import { CloseButton } from './CloseButton';
import { MoreButton } from './MoreButton';

beforeEach(resetGlobalThrottle);

it.each([
  { own: undefined, pops: 1 },
  { own: jest.fn(), pops: 0 },
])('goes back by itself only without a handler: $pops', ({ own, pops }) => {
  const goBack = jest.fn();
  render(
    <NavigationContext.Provider value={{ goBack } as unknown as NavigationProp<ParamListBase>}>
      <ThemeProvider>
        <BackButton onPress={own} />
      </ThemeProvider>
    </NavigationContext.Provider>,
  );
  fireEvent.press(screen.getByTestId('back-button'));
  expect(goBack).toHaveBeenCalledTimes(pops);
  if (own) expect(own).toHaveBeenCalledTimes(1);
});

it('names the buttons that show only an icon', async () => {
  await globalI18nManager.init();
  render(
    <ThemeProvider>
      <BackButton />
      <MoreButton />
      <CloseButton />
    </ThemeProvider>,
  );
  expect(screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel)).toEqual(['Back', 'More', 'Close']);
});
