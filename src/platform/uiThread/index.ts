import { scheduleOnUI } from 'react-native-worklets';
import type { UIThread } from './types';

export const uiThread: UIThread = {
  run: scheduleOnUI,
  whenDrawn: (tell) => {
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(tell);
    });
    return () => cancelAnimationFrame(frame);
  },
};
