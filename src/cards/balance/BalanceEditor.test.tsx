import { act, fireEvent, screen } from '@testing-library/react-native';
import { getBalanceText } from '@/cards/face/balance';
import { createCardRepositoryService } from '@/cards/records/cardRepository';
import { globalEventEmitter, OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { initializeLocale } from '@/core/locale/locale';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { CardModel } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import { BalanceEditor } from './BalanceEditor';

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
  const told = jest.fn();
  const release = globalEventEmitter.on(Events.CARD_STORED_VALUE_UPDATED, told);
  draw(<BalanceEditor cardId="c1" currentBalance={0.5} currencyCode="SGD" onClose={onClose} safeAreaBottomInset={0} />);
  const save = screen.getByRole('button', { name: 'Save' });
  expect(save).toBeDisabled();

  await act(async () => fireEvent.press(screen.getByRole('button', { name: /Increase/ })));
  await act(async () => fireEvent.press(save));
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(told.mock.calls).toMatchObject([[{ cardId: 'c1' }]]);
  release();
  expect(card.storedValue).toMatchObject({ balance: 1.5, currency: { code: 'SGD', symbol: null, precision: 2 } });
  expect([...card._delta]).toEqual(['storedValue']);
});

it('writes the balance as the card does whose region and language differ', async () => {
  standIns.setLocale({ languageTags: ['de-DE'] });
  await initializeLocale();
  draw(
    <BalanceEditor cardId="c1" currentBalance={12.5} currencyCode="EUR" onClose={jest.fn()} safeAreaBottomInset={0} />,
  );
  const onCard = getBalanceText({ balance: 12.5, balanceCurrency: 'EUR' }, 'de-DE');
  expect(screen.getByRole('button', { name: `Enter value, Balance, ${onCard}` })).toBeVisible();
});
