import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { BackButton } from './BackButton';
import { CloseButton } from './CloseButton';
import { MoreButton } from './MoreButton';

beforeEach(resetGlobalThrottle);

it.each([
  { own: undefined, pops: 1 },
  { own: jest.fn(), pops: 0 },
])('goes back by itself only without a handler: $pops', ({ own, pops }) => {
  const goBack = jest.fn();
  draw(
    <NavigationContext.Provider value={{ goBack } as unknown as NavigationProp<ParamListBase>}>
      <BackButton onPress={own} />
    </NavigationContext.Provider>,
  );
  fireEvent.press(screen.getByTestId('back-button'));
  expect(goBack).toHaveBeenCalledTimes(pops);
  if (own) expect(own).toHaveBeenCalledTimes(1);
});

it('names the buttons that show only an icon, in whatever language comes', async () => {
  draw(
    <>
      <BackButton />
      <MoreButton />
      <CloseButton />
    </>,
  );
  const names = () => screen.getAllByRole('button').map(({ props }) => props.accessibilityLabel);
  await act(() => globalI18nManager.init());
  expect(names()).toEqual(['Back', 'More', 'Close']);
  await act(() => globalI18nManager.changeLanguage('ja'));
  expect(names()).toEqual(['戻る', 'その他', '閉じる']);
});
