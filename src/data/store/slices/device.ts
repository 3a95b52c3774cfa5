import { createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { PerformanceType } from '@/core/device/performance';

interface DeviceState {
  /** Screens choose picture quality and animation delays by it. */
  performanceLevel: PerformanceType;
  passkeyCapable: boolean;
}

const initialState: DeviceState = { performanceLevel: PerformanceType.MID, passkeyCapable: false };

const deviceSlice = createSlice({
  name: 'device',
  initialState,
  reducers: {
    setPerformanceLevel: (state, { payload }: PayloadAction<PerformanceType>) => {
      state.performanceLevel = payload;
    },
    setPasskeyCapable: (state, { payload }: PayloadAction<boolean>) => {
      state.passkeyCapable = payload;
    },
  },
});

export const { setPerformanceLevel, setPasskeyCapable } = deviceSlice.actions;
export default deviceSlice.reducer;
