/** No page may change a screen's brightness: this plays one, which the console and tests can read. */
import { appState } from '../appState/index.web';
import { onReset } from '../standIns/resets';
import { RaisedScreen } from './raisedScreen';
import type { ScreenBrightness } from './types';

const USUAL = 0.5;
let brightness = USUAL;
let before: number | undefined;

export const screenBrightness: ScreenBrightness = new RaisedScreen(
  {
    read: async () => brightness,
    write: async (level) => {
      brightness = level;
    },
  },
  {
    get: () => before,
    set: (level) => {
      before = level;
    },
    forget: () => {
      before = undefined;
    },
  },
  appState,
);

export const brightnessControls = {
  screenBrightness: (): number => brightness,
};

onReset(() => {
  screenBrightness.restore(0);
  brightness = USUAL;
  before = undefined;
});
