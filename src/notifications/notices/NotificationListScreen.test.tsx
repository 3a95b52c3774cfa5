import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { ActionModel } from '@/data/records/action';
import { PersonModel } from '@/data/records/person/person';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { draw } from '@/shared/ui/testing/draw';
import { NotificationListScreen } from './NotificationListScreen';

afterEach(clearPartyServices);

it('lists what is new, and does what a notice leads to', async () => {
  await globalI18nManager.init();
  const executeMultiple = jest.fn(async () => ({ success: true, uiActions: [] }));
  setPartyServices({ actionService: { executeMultiple } } as unknown as PartyServices);
  const database = await openTestDatabase();
  database.write(() => PersonModel.create(database, { id: 'anna' }));
  draw(<NotificationListScreen />, { database });
  expect(screen.getByText('What is new on your cards will be listed here.')).toBeTruthy();

  const actions = [{ object: 'app', action: 'navto', data: { to: 'wallet' } }];
  const notice = { object: 'engage', action: 'notify', personId: 'anna', data: { title: 'The pool is open' } };
  await act(async () => database.write(() => void ActionModel.create(database, { ...notice, id: 'n', actions })));
  await act(async () => fireEvent.press(screen.getByText('The pool is open')));
  expect(executeMultiple).toHaveBeenCalledWith(actions);
});
