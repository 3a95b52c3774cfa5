import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type AuthRecord, initializeAuthFromSecureStorage, performLogout } from '@/data/auth/authState';

interface AuthState extends AuthRecord {
  /** The stored sign-in has not been read yet. */
  isLoading: boolean;
  error: string | null;
}

const signedOut: AuthRecord = { isAuthenticated: false, onboarded: false, personId: null };
export const initialState: AuthState = { ...signedOut, isLoading: true, error: null };

export const authSlice = createSlice({
  name: 'auth',
  initialState,
  reducers: {
    setAuthState: (state, { payload }: PayloadAction<Partial<AuthState>>) => {
      Object.assign(state, payload);
    },
    clearError: (state) => {
      state.error = null;
    },
    setLoading: (state, { payload }: PayloadAction<boolean>) => {
      state.isLoading = payload;
    },
  },
  extraReducers: (builder) =>
    builder
      .addCase(initializeAuthFromSecureStorage.pending, (state) => {
        Object.assign(state, { isLoading: true, error: null });
      })
      .addCase(initializeAuthFromSecureStorage.fulfilled, (state, { payload }) => {
        Object.assign(state, payload, { isLoading: false, error: null });
      })
      .addCase(initializeAuthFromSecureStorage.rejected, (state, { error }) => {
        Object.assign(state, { isLoading: false, error: error.message || 'Auth initialization failed' });
      })
      .addCase(performLogout.fulfilled, (state) => {
        Object.assign(state, signedOut, { error: null });
      })
      .addCase(performLogout.rejected, (state, { error }) => {
        state.error = error.message || 'Logout failed';
      }),
});

export const { setAuthState, clearError, setLoading } = authSlice.actions;
export default authSlice.reducer;
