/**
 * Plays one of the app's short sounds. Whoever wants one publishes it as an event; the listener
 * of such events calls this. A sound is a courtesy: nothing waits for it and no failure shows.
 */
import { logger } from '@/core/log/logger';
import { loadSound } from '@/platform/sound';
import achieved from '../../../../assets/sounds/achieved.m4a';
import beep from '../../../../assets/sounds/beep.mp3';
import bellchord from '../../../../assets/sounds/bellchord.m4a';
import cash from '../../../../assets/sounds/cash.m4a';
import cashier from '../../../../assets/sounds/cashier.m4a';
import chord from '../../../../assets/sounds/chord.m4a';
import completed from '../../../../assets/sounds/completed.m4a';
import correct from '../../../../assets/sounds/correct.m4a';
import done from '../../../../assets/sounds/done.m4a';
import fail from '../../../../assets/sounds/fail.m4a';
import happy from '../../../../assets/sounds/happy.m4a';
import magic from '../../../../assets/sounds/magic.m4a';
import notify from '../../../../assets/sounds/notify.m4a';
import scan from '../../../../assets/sounds/scan.m4a';
import servicebell from '../../../../assets/sounds/servicebell.m4a';
import success from '../../../../assets/sounds/success.m4a';
import successbell from '../../../../assets/sounds/successbell.m4a';
import upsell from '../../../../assets/sounds/upsell.m4a';
import wifion from '../../../../assets/sounds/wifion.m4a';
import { type SoundName, toSoundName } from './catalogue';

const log = logger('PlaySound');

const SOURCES: Readonly<Record<SoundName, number>> = {
  achieved,
  beep,
  bellchord,
  cash,
  cashier,
  chord,
  completed,
  correct,
  done,
  fail,
  happy,
  magic,
  notify,
  scan,
  servicebell,
  success,
  successbell,
  upsell,
  wifion,
};

const TIME_LIMIT_MS = 5000;

/** Resolves when the sound is over or given up; never rejects. */
export function playSound(name: string): Promise<void> {
  const source = SOURCES[toSoundName(name)];
  return new Promise((resolve) => {
    let isSettled = false;
    const settle = (problem?: string, cause?: unknown) => {
      if (isSettled) return;
      isSettled = true;
      clearTimeout(limit);
      if (problem) log.warn(`${problem}: ${name}`, {}, cause);
      resolve();
    };
    const limit = setTimeout(() => settle('Timeout'), TIME_LIMIT_MS);

    const play = async () => {
      const sound = await loadSound(source);
      try {
        // Loaded too late it would sound long after what it belongs to.
        if (isSettled) return;
        settle((await sound.play()) ? undefined : 'Playback failed');
      } finally {
        sound.release();
      }
    };
    play().catch((cause: unknown) => settle('Load error', cause));
  });
}
