import { standIns } from './index';

declare global {
  var orvikDevice: typeof standIns | undefined;
}

// A released build has neither the name nor the question: `TEST_BUILD` in tools/run.ts sets the variable.
if (__DEV__ || process.env.EXPO_PUBLIC_PLAYED_PHONE) globalThis.orvikDevice = standIns;
