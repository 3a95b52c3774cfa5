import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { globalI18nManager } from './manager';
import { useEntityTranslation, useTranslation } from './useTranslation';

const offer = { name: 'Coffee', globalize: { t: { ja: { name: 'コーヒー' } } } };

function Sample() {
  const { t, currentLanguage, isReady } = useTranslation();
  const translateEntity = useEntityTranslation();
  return (
    <Text>{`${isReady} ${currentLanguage} ${t('buttons.cancel', { defaultValue: '-' })} ${translateEntity(offer, 'name')}`}</Text>
  );
}

it('draws a screen again when the texts are there and when the language changes', async () => {
  render(<Sample />);
  expect(screen.getByText('false en - Coffee')).toBeTruthy();
  await act(() => globalI18nManager.init());
  expect(screen.getByText('true en Cancel Coffee')).toBeTruthy();
  await act(() => globalI18nManager.changeLanguage('ja'));
  expect(screen.getByText('true ja キャンセル コーヒー')).toBeTruthy();
});
