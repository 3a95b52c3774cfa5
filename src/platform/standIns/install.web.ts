import { standIns } from './index';

declare global {
  var orvikDevice: typeof standIns | undefined;
}

if (__DEV__) globalThis.orvikDevice = standIns;
