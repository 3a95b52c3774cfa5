import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { DatabaseManager } from '@/data/database/manager';
import { personId } from '../../tools/backend/world/people';
import { askedSignOut } from './askedSignOut';
import { LogoutService } from './signOut';
import { startTestApp } from './testing/testApp';

it('is noted before the upload, which a start without services makes, too', async () => {
  const { backend, database, signIn } = await startTestApp();
  await signIn('mira');
  const edited = { personId: personId('mira'), masterId: 'm', displayName: 'Edited', _delta: ['displayName'] };
  database.write(() => database.create('Card', { ...edited, createdAt: new Date() }));
  DatabaseManager.close();
  const flushed = LogoutService.flush();
  expect(askedSignOut.read()).toEqual({ accountDeleted: false });
  await flushed;
  expect(backend.records.live('card', edited.personId).map(({ displayName }) => displayName)).toContain('Edited');
});

it('keeps nobody signed in because the phone has no room for a note', () => {
  jest.spyOn(openStore(MMKV_INSTANCE_IDS.VERSION), 'set').mockImplementation(() => {
    throw new Error('No room');
  });
  expect(() => askedSignOut.note({})).not.toThrow();
});
