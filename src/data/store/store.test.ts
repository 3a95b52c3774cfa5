import { REDUX_PERSIST_KEY } from '@/core/storage/catalogue';
import { reduxStorage } from '@/core/storage/stores';
import { setAuthState } from './slices/auth';
import { lock } from './slices/dnd';
import { initializeStore, store } from './store';

const KEY = `persist:${REDUX_PERSIST_KEY}`;

it('starts once and keeps nothing on the device but its own facts', async () => {
  expect(await initializeStore()).toBe(store);
  const started = store.getState().app;
  expect(started).toMatchObject({ isInitialized: true, version: '1.0.0', schemaVersion: 1 });
  await initializeStore();
  expect(store.getState().app).toBe(started);

  store.dispatch(setAuthState({ isAuthenticated: true, personId: 'p' }));
  store.dispatch(lock('modal'));
  const kept = JSON.parse(reduxStorage.getString(KEY) ?? '{}');
  expect(Object.keys(kept)).toEqual(['app']);
  expect(JSON.parse(kept.app)).toEqual(started);
});

it.each([
  // As phones have it from before, with a note of what stored it.
  ['{"app":"{\\"version\\":\\"0.9.0\\"}","_persist":"{\\"version\\":1,\\"rehydrated\\":true}"}', '0.9.0'],
  ['{"app":', '1.0.0'],
])('begins with what is stored: %s', (text, version) => {
  jest.isolateModules(() => {
    const { reduxStorage: kept }: typeof import('@/core/storage/stores') = require('@/core/storage/stores');
    kept.set(KEY, text);
    const fresh: typeof import('./store') = require('./store');
    expect(fresh.store.getState().app.version).toBe(version);
  });
});
