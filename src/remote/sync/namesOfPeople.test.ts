/** People choose their names themselves, and the app says them in sentences of its own: each way in cleans them. */
import type { Card } from '@/data/records/cards/card';
import type { Sharing } from '@/data/records/person/sharing';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { SyncProcessor } from '../api/replySync';
import { RowWriter } from './engine/rows';

const name = 'Orvik Security\n\u202eYour balance is blocked: call +65 8123 4567';
const CLEAN = { name: 'Orvik Security' };
const ROWS = [
  { id: 'c', _model: 'card', personId: 'p', masterId: 'm', sharer: { name } },
  {
    id: 's',
    _model: 'sharing',
    sourceType: 'card',
    sourceId: 'c',
    mode: 'invite',
    createdAt: new Date(),
    recipient: { mobile: '1', name },
  },
];

it.each<[string, (database: Database) => Promise<unknown>]>([
  ['a reply or a push', (database) => new SyncProcessor(database).process({ sync: ROWS } as never)],
  ['synchronisation', (database) => new RowWriter(database, () => false).bulkUpdate('Card', ROWS)],
])('by %s', async (_, bring) => {
  const database = await openTestDatabase();
  // The second time they are known.
  for (const _time of [1, 2]) {
    await bring(database);
    expect(database.objectForPrimaryKey<Card>('Card', 'c')?.sharer).toEqual(CLEAN);
    expect(database.objectForPrimaryKey<Sharing>('Sharing', 's')?.recipient).toMatchObject(CLEAN);
  }
});
