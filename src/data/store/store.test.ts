import { REDUX_PERSIST_KEY } from '@/core/storage/catalogue';
import { reduxStorage } from '@/core/storage/stores';
import { setAuthState } from './slices/auth';
import { lock } from './slices/dnd';
import { initializeStore, persistor, store } from './store';

it('starts once and keeps nothing on the device but its own facts', async () => {
  expect(await initializeStore()).toBe(store);
  const started = store.getState().app;
  expect(started).toMatchObject({ isInitialized: true, version: '1.0.0', schemaVersion: 1 });
  await initializeStore();
  expect(store.getState().app).toBe(started);

  store.dispatch(setAuthState({ isAuthenticated: true, personId: 'p' }));
  store.dispatch(lock('modal'));
  await persistor.flush();
  const kept = JSON.parse(reduxStorage.getString(`persist:${REDUX_PERSIST_KEY}`) ?? '{}');
  expect(Object.keys(kept).sort()).toEqual(['_persist', 'app']);
});
