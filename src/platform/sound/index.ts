import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import type { LoadSound } from './types';

let isMixing = false;

async function mixWithOthers(): Promise<void> {
  if (isMixing) return;
  // Whoever has switched an iPhone to silent wants to hear none of them.
  await setAudioModeAsync({ playsInSilentMode: false, interruptionMode: 'mixWithOthers' });
  isMixing = true;
}

export const loadSound: LoadSound = async (asset) => {
  // Without the setting a sound interrupts other apps' music, which is no reason to stay silent.
  await mixWithOthers().catch(() => undefined);
  const player = createAudioPlayer(asset);
  return {
    play: async () => {
      // A player that has come to the end stays there.
      if (player.currentTime > 0) await player.seekTo(0);
      return new Promise((resolve) => {
        const subscription = player.addListener('playbackStatusUpdate', ({ didJustFinish, error }) => {
          if (!didJustFinish && !error) return;
          subscription.remove();
          resolve(!error);
        });
        player.play();
      });
    },
    release: () => player.remove(),
  };
};
