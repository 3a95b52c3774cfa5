import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

export interface AppState {
  isInitialized: boolean;
  version: string;
  schemaVersion: number;
  initializedAt?: string;
  architecture?: string;
  loading: boolean;
  error: unknown;
}

const initialState: AppState = {
  isInitialized: false,
  version: '1.0.0',
  schemaVersion: 1,
  loading: false,
  error: null,
};

type StoreStart = Required<Pick<AppState, 'version' | 'schemaVersion' | 'initializedAt' | 'architecture'>>;

/** Facts about the store itself; the only slice that outlives the process. */
export const appSlice = createSlice({
  name: 'app',
  initialState,
  reducers: {
    initialize: (state, { payload }: PayloadAction<StoreStart>) => {
      const { version, schemaVersion, initializedAt, architecture } = payload;
      Object.assign(state, { isInitialized: true, version, schemaVersion, initializedAt, architecture });
    },
    setLoading: (state, { payload }: PayloadAction<boolean>) => {
      state.loading = payload;
    },
    setError: (state, { payload }: PayloadAction<unknown>) => {
      state.error = payload;
    },
    clearError: (state) => {
      state.error = null;
    },
  },
});

export const { initialize, setLoading, setError, clearError } = appSlice.actions;
export default appSlice.reducer;
