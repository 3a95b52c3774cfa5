import { capitalizeModelName, getModelClass } from '@/data/database/models';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { CROWD, crowd } from './crowd';
import { buildWorld } from './world';

/** Kept by the backend for itself. */
const SERVER_ONLY = new Set(['account', 'intent', 'offermaster', 'rewardmaster']);

it('holds only records that the app can store', async () => {
  const database = await openTestDatabase();
  const refused: string[] = [];
  database.write(() => {
    for (const { row } of [...buildWorld(), ...crowd()]) {
      if (SERVER_ONLY.has(row._model)) continue;
      try {
        getModelClass(capitalizeModelName(row._model))?.create(database, structuredClone(row));
      } catch (cause) {
        refused.push(`${row._model} ${row.id}: ${cause}`);
      }
    }
  });
  expect(refused).toEqual([]);
  expect(database.objects('Card').filtered('personId == $0', CROWD.personId)).toHaveLength(501);
});
