import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { draw } from '@/shared/ui/testing/draw';
import { showTopUp } from './TopUpSheet';

jest.mock('@/shared/ui/browser/showBrowser', () => ({ showBrowser: jest.fn() }));

it.each([
  { whose: 'the brand’s own widget', speaker: undefined, namedBy: undefined },
  { whose: 'a page', speaker: 'Café', namedBy: 'brand' },
])('opens the terms of $whose', async ({ speaker, namedBy }) => {
  await globalI18nManager.init();
  const terms = { url: 'www.cafe.test/terms', title: 'Terms' };
  const tiers = [{ sku: 'top', price: 20, amount: 20 }];
  draw(null, { database: await openTestDatabase() });
  const topUp = { cardId: 'c1', masterId: 'cafe', currency: 'SGD', tiers: tiers as never, terms, pay: jest.fn() };
  await act(async () => void showTopUp({ ...topUp, speaker }));
  fireEvent.press(await screen.findByText('Terms'));
  expect(showBrowser).toHaveBeenLastCalledWith(expect.objectContaining({ namedBy }));
});
