import { configureStore } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';
import auth from './slices/auth';

/** The mode before sign-in has a store of its own, with nothing but the sign-in. */
export const receptionStore = configureStore({ reducer: { auth }, devTools: false });

export const useReceptionDispatch = useDispatch.withTypes<typeof receptionStore.dispatch>();
export const useReceptionSelector = useSelector.withTypes<ReturnType<typeof receptionStore.getState>>();
