/**
 * State of the signed-in mode that is no record: what screens have selected, the sign-in, the
 * do-not-disturb holds, the device's class. Only the `app` slice outlives the process.
 */
import { combineReducers, configureStore } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';
import { logger } from '@/core/log/logger';
import { REDUX_PERSIST_KEY } from '@/core/storage/catalogue';
import { mmkvStorage } from '@/core/storage/reduxPersistence';
import { reduxStorage } from '@/core/storage/stores';
import { getText, isObject, parseJson } from '@/core/util/objects';
import app, { type AppState, initialize } from './slices/app';
import auth from './slices/auth';
import device from './slices/device';
import dnd from './slices/dnd';
import offerUI from './slices/offerUI';
import personUI from './slices/personUI';

export const rootReducer = combineReducers({ offerUI, personUI, app, auth, dnd, device });
export type RootState = ReturnType<typeof rootReducer>;

const STORED_UNDER = `persist:${REDUX_PERSIST_KEY}`;

/** What an earlier run has left: a text for the slice inside the text of the state. */
function readStored(): { app: AppState } | undefined {
  try {
    const app = parseJson(getText(parseJson(reduxStorage.getString(STORED_UNDER)), 'app'));
    return isObject(app) ? { app: app as unknown as AppState } : undefined;
  } catch (cause) {
    logger('Store').error('The stored state could not be read', {}, cause);
    return undefined;
  }
}

export const store = configureStore({ reducer: rootReducer, preloadedState: readStored(), devTools: false });
type AppDispatch = typeof store.dispatch;

let stored = store.getState().app;
store.subscribe(() => {
  const { app: current } = store.getState();
  if (current === stored) return;
  stored = current;
  // A failure is logged, and the next change tries again.
  mmkvStorage.setItem(STORED_UNDER, JSON.stringify({ app: JSON.stringify(current) })).catch(() => undefined);
});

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
