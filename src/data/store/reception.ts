import { configureStore } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';
import { logger } from '@/core/log/logger';
import auth, { initialState, setAuthState } from './slices/auth';

const log = logger('receptionStore');

/** The mode before sign-in has a store of its own, with nothing but the sign-in. */
export const receptionStore = configureStore({ reducer: { auth }, devTools: false });

/** Nothing of who has come in stays behind for whoever stands here next. */
export function resetReceptionStore(): void {
  log.debug('Resetting ReceptionStore singleton');
  receptionStore.dispatch(setAuthState(initialState));
}

export const useReceptionDispatch = useDispatch.withTypes<typeof receptionStore.dispatch>();
export const useReceptionSelector = useSelector.withTypes<ReturnType<typeof receptionStore.getState>>();
