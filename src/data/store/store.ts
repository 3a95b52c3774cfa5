/**
 * State of the signed-in mode that is no record: what screens have selected, the sign-in, the
 * do-not-disturb holds, the device's class. Only the `app` slice outlives the process.
 */
import { combineReducers, configureStore } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';
import { FLUSH, PAUSE, PERSIST, PURGE, persistReducer, persistStore, REGISTER, REHYDRATE } from 'redux-persist';
import { REDUX_PERSIST_KEY } from '@/core/storage/catalogue';
import { mmkvStorage } from '@/core/storage/reduxPersistence';
import app, { initialize } from './slices/app';
import auth from './slices/auth';
import device from './slices/device';
import dnd from './slices/dnd';
import offerUI from './slices/offerUI';
import personUI from './slices/personUI';

export const rootReducer = combineReducers({ offerUI, personUI, app, auth, dnd, device });
export type RootState = ReturnType<typeof rootReducer>;

export const store = configureStore({
  reducer: persistReducer(
    // No timeout: the storage answers at once, and the timer would outlive the answer by seconds.
    { key: REDUX_PERSIST_KEY, storage: mmkvStorage, version: 1, whitelist: ['app'], debug: false, timeout: 0 },
    rootReducer,
  ),
  middleware: (defaults) =>
    defaults({ serializableCheck: { ignoredActions: [FLUSH, PAUSE, PERSIST, PURGE, REGISTER, REHYDRATE] } }),
  devTools: false,
});
type AppDispatch = typeof store.dispatch;

export const persistor = persistStore(store);

let started = false;

/** Marks the store ready, once a process. */
export async function initializeStore(): Promise<typeof store> {
  if (started) return store;
  store.dispatch(
    initialize({
      version: '1.0.0',
      schemaVersion: 1,
      initializedAt: new Date().toISOString(),
      architecture: 'direct-hooks-integration',
    }),
  );
  started = true;
  return store;
}

export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
export const useAppSelector = useSelector.withTypes<RootState>();
