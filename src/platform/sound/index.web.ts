import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { LoadSound } from './types';

const playedSounds: Array<number | string> = [];

/** Loaded on first use: only a page can resolve a shipped file's address. */
async function addressOf(asset: number | string): Promise<string> {
  const { Asset } = await import('expo-asset');
  return typeof asset === 'string' ? asset : Asset.fromModule(asset).uri;
}

export const loadSound: LoadSound = async (asset) => {
  const audio = inBrowser ? new Audio(await addressOf(asset)) : null;
  return {
    play: async () => {
      playedSounds.push(asset);
      if (!audio) return true;
      const ended = new Promise<boolean>((resolve) => {
        audio.onended = () => resolve(true);
        audio.onerror = () => resolve(false);
      });
      // Browsers refuse sounds until the person has touched the page.
      return audio.play().then(
        () => ended,
        () => false,
      );
    },
    release: () => audio?.pause(),
  };
};

export const soundControls = {
  playedSounds: playedSounds as ReadonlyArray<number | string>,
};

onReset(() => {
  playedSounds.length = 0;
});
