import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { createCardRepositoryService } from '@/cards/records/cardRepository';
import { OrvikEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { CardModel } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';
import { BalanceEditor } from './BalanceEditor';

const NO_INSETS = { top: 0, right: 0, bottom: 0, left: 0 };

beforeAll(() => globalI18nManager.init());
afterEach(clearPartyServices);

it('saves what the person has set, in the currency of the card', async () => {
  const database = await openTestDatabase();
  const storedValue = { balance: 0.5, currency: { code: 'SGD', symbol: '$', precision: 3 } };
  const card = database.write(() =>
    CardModel.create(database, { id: 'c1', masterId: 'm', personId: 'p', storedValue, _delta: [] }),
  );
  const cardRepository = createCardRepositoryService(new OrvikEventEmitter());
  setPartyServices({ cardRepository } as unknown as PartyServices);
  const onClose = jest.fn();
  render(
    <SafeAreaProvider initialMetrics={{ frame: { x: 0, y: 0, width: 390, height: 844 }, insets: NO_INSETS }}>
      <ThemeProvider initialMode="light">
        <BalanceEditor cardId="c1" currentBalance={0.5} currencyCode="SGD" onClose={onClose} safeAreaBottomInset={0} />
      </ThemeProvider>
    </SafeAreaProvider>,
  );
  const save = screen.getByRole('button', { name: 'Save' });
  expect(save).toBeDisabled();

  await act(async () => fireEvent.press(screen.getByRole('button', { name: /Increase/ })));
  await act(async () => fireEvent.press(save));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(card.storedValue).toMatchObject({ balance: 1.5, currency: { code: 'SGD', symbol: null, precision: 2 } });
  expect([...card._delta]).toEqual(['storedValue']);
});
