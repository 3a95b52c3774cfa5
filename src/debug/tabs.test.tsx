import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react-native';
import { SystemActionCommand } from '@/actions/commands/system/systemCommand';
import { ActionService } from '@/actions/service/actionService';
import { openWallet } from '@/actions/testing/wallet';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { storageRegistry } from '@/core/storage/stores';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { primerStates } from '@/engagement/primerState';
import { clipboard } from '@/platform/clipboard';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { CommandsTab } from './commands/CommandsTab';
import { RealmTab } from './database/RealmTab';
import { PrimerTab } from './device/PrimerTab';
import { NotificationsTab } from './notifications/NotificationsTab';
import { useLoaded } from './parts/useLoaded';
import { ServicesTab } from './services/ServicesTab';
import { MMKVTab } from './stores/MMKVTab';

/** The newest: what it opens can have one of the same name. */
async function press(text: string): Promise<void> {
  const found = await screen.findAllByText(text);
  resetGlobalThrottle();
  await act(async () => fireEvent.press(found[found.length - 1] ?? screen.root));
}

/** The alert comes once the sheet with the choices is gone. */
async function chooseDelete(answer: 'Cancel' | 'Delete'): Promise<void> {
  await press('Actions');
  await press('Delete');
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ title: 'Confirm Delete' }]));
  await act(async () => standIns.pressAlertButton(answer));
}

afterEach(() => {
  clearPartyServices();
  standIns.reset();
});

it('checks and runs any command', async () => {
  const { services, bus: eventEmitter } = await openWallet();
  const commands = { system: () => new SystemActionCommand(() => services) };
  const parts = { eventEmitter, commands, servicesOf: () => services };
  setPartyServices({ actionService: new ActionService(parts as never) } as unknown as PartyServices);
  await draw(<CommandsTab />);
  const search = await screen.findByLabelText('Search 6 commands...');
  await act(async () => fireEvent.changeText(search, 'copy clipboard'));
  expect(screen.queryByText('system.fromclipboard')).toBeNull();
  await press('system.toclipboard');
  const type = (data: object) =>
    act(async () =>
      fireEvent.changeText(
        screen.getByLabelText('Command as JSON'),
        JSON.stringify({ object: 'system', action: 'toclipboard', data }),
      ),
    );
  await type({});
  await press('Check');
  await screen.findByText(/Text is required for clipboard copy/);
  await type({ text: 'Hello' });
  await press('Run');
  await screen.findByText('Done');
  expect(await clipboard.read()).toBe('Hello');
});

it('calls any operation of a service with what is typed, and tells what it has answered', async () => {
  class Shelf {
    private readonly books = ['Emma'];
    add = (...titles: string[]) => this.books.push(...titles);
  }
  class Library extends Shelf {
    async find(word: string) {
      if (!word) throw new Error('Find what?');
      return { found: word.toUpperCase() };
    }
  }
  getSyncEngine(await openTestDatabase());
  setPartyServices({ library: new Library(), version: 3 } as unknown as PartyServices);
  await draw(<ServicesTab />);
  const search = await screen.findByLabelText(/^Search [1-9]\d* operations/);
  await act(async () => fireEvent.changeText(search, 'library'));
  await screen.findByText('library.add');
  await press('library.find');
  await press('Call');
  await waitFor(() => expect(standIns.shownAlerts).toMatchObject([{ message: 'Find what?' }]));
  await act(async () => standIns.pressAlertButton('OK'));
  await act(async () => fireEvent.changeText(screen.getByLabelText('Values as JSON'), '["emma"]'));
  await press('Call');
  await screen.findByText('Done');
  await screen.findByText(/EMMA/);
});

it('deletes a record once the developer is sure', async () => {
  const database = await openTestDatabase();
  const card = { id: 'one', personId: 'mira', masterId: 'm', displayName: 'City Library', createdAt: new Date(1000) };
  database.write(() => database.create('Card', card));
  await draw(<RealmTab />, { database });
  await press('Card');
  await press('City Library · one');
  for (const [answer, left] of [
    ['Cancel', 1],
    ['Delete', 0],
  ] as const) {
    await chooseDelete(answer);
    expect(database.objects('Card')).toHaveLength(left);
  }
  await screen.findByText('No records');
});

it('shows what the stores hold after a deletion', async () => {
  storageRegistry.SETTINGS.set('wrong', '1');
  await draw(<MMKVTab />);
  await press('Settings · wrong');
  await chooseDelete('Delete');
  expect(screen.queryByText('Settings · wrong')).toBeNull();
  expect(storageRegistry.SETTINGS.contains('wrong')).toBe(false);
});

it('lets a reminder come in a moment instead of tomorrow', async () => {
  const notificationManager = { show: localNotifications.show };
  setPartyServices({ notificationManager } as unknown as PartyServices);
  const reminder = { id: 'expiry', title: 'Your offer ends', data: { data: '{}' } };
  await localNotifications.show({ ...reminder, fireAt: new Date(Date.now() + 86_400_000) });
  await draw(<NotificationsTab />);
  await press('→ 10s');
  const [moved, ...others] = await localNotifications.scheduled();
  expect(others).toEqual([]);
  expect(moved).toMatchObject(reminder);
  expect(moved?.fireAt?.getTime()).toBeLessThanOrEqual(Date.now() + 10_000);
});

it('lets each explained permission be asked for again', async () => {
  const primers = Object.values(primerStates);
  for (const primer of primers) primer.recordDismissal();
  await draw(<PrimerTab />);
  expect(screen.getAllByText(/^In Cooldown \(\d+ min remaining\)$/)).toHaveLength(2);
  for (const reset of screen.getAllByRole('button', { name: 'Reset Cooldown' })) {
    resetGlobalThrottle();
    await act(async () => fireEvent.press(reset));
  }
  expect(screen.getAllByText('Ready to Show')).toHaveLength(2);
  expect(primers.some((primer) => primer.isInCooldown())).toBe(false);
});

it('keeps the answer to the latest question, whichever comes last', async () => {
  const answers = new Map<string, (answer: string) => void>();
  const ask = (name: string) => () => new Promise<string>((resolve) => answers.set(name, resolve));
  const [first, second] = [ask('first'), ask('second')];
  const { result, rerender } = await renderHook(({ load }: { load: () => Promise<string> }) => useLoaded(load)[0], {
    initialProps: { load: first },
  });
  await rerender({ load: second });
  await act(async () => answers.get('second')?.('new'));
  await act(async () => answers.get('first')?.('old'));
  expect(result.current).toBe('new');
});
