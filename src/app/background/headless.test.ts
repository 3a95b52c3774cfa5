import { CardModel } from '@/data/records/cards/card';
import { localNotifications } from '@/platform/notifications';
import { standIns } from '@/platform/standIns';
import { hasRemoteService } from '@/remote/service';
import { resetSyncEngine } from '@/remote/sync/models/models';
import { personId } from '../../../tools/backend/world/people';
import { startTestApp } from '../testing/testApp';
import { headlessTask } from './tasks';

it('synchronises in a process without screens, with services of its own', async () => {
  const { backend, signIn, database } = await startTestApp();
  await signIn('mira');
  // Her wallet is there from earlier.
  const cards = backend.records.all('card').filter(({ owner }) => owner === personId('mira'));
  database.write(() => {
    for (const { row } of cards) CardModel.create(database, row);
  });
  expect(hasRemoteService()).toBe(false);
  standIns.sendToBackground();
  await headlessTask({ taskId: 'wake', timeout: false });
  expect(backend.received('Sync.sync.offer')[0]?.headers.authorization).toMatch(/^Bearer /);
  expect(database.objects('Offer').length).toBeGreaterThan(0);
  // The number on the app's icon follows, too.
  expect(await localNotifications.readBadge()).toBeGreaterThan(0);
  resetSyncEngine();
});
