import { secureStore } from '@/platform/secureStore';
import { standIns } from '@/platform/standIns';

it('keeps the entries of the previous app apart from an entry of the same name', async () => {
  const name = 'me.orvik.payment.p1.methods';
  await standIns.leaveLegacyEntry(name, 'old');
  await secureStore.set(name, 'credential', 'new');
  expect(await secureStore.legacy.services()).toEqual([name]);

  await secureStore.legacy.delete(name);
  expect(await secureStore.legacy.get(name)).toBeNull();
  expect(await secureStore.get(name)).toEqual({ username: 'credential', password: 'new' });

  await secureStore.delete(name);
  expect(await secureStore.get(name)).toBeNull();
});
