import { onReset } from '../standIns/resets';
import type { NativePay } from './types';

let isReady = false;

export const nativePay: NativePay = { isSupported: async () => isReady };

export const nativePayControls = {
  setNativePay(ready: boolean): void {
    isReady = ready;
  },
};

onReset(() => {
  isReady = false;
});
