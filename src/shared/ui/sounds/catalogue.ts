/** The sounds that the app can make, by the names that events and commands use. */
export const SoundName = {
  BEEP: 'beep',
  CHORD: 'chord',
  NOTIFY: 'notify',
  SCAN: 'scan',
  WIFI_ON: 'wifion',
  ACHIEVED: 'achieved',
  SUCCESS: 'success',
  CORRECT: 'correct',
  DONE: 'done',
  HAPPY: 'happy',
  MAGIC: 'magic',
  COMPLETED: 'completed',
  FAIL: 'fail',
  CASH: 'cash',
  CASHIER: 'cashier',
  UPSELL: 'upsell',
  SERVICE_BELL: 'servicebell',
  BELL_CHORD: 'bellchord',
  SUCCESS_BELL: 'successbell',
} as const;
export type SoundName = (typeof SoundName)[keyof typeof SoundName];

export const SOUND_FILES: Readonly<Record<SoundName, string>> = {
  beep: 'beep.mp3',
  chord: 'chord.m4a',
  notify: 'notify.m4a',
  scan: 'scan.m4a',
  wifion: 'wifion.m4a',
  achieved: 'achieved.m4a',
  success: 'success.m4a',
  correct: 'correct.m4a',
  done: 'done.m4a',
  happy: 'happy.m4a',
  magic: 'magic.m4a',
  completed: 'completed.m4a',
  fail: 'fail.m4a',
  cash: 'cash.m4a',
  cashier: 'cashier.m4a',
  upsell: 'upsell.m4a',
  servicebell: 'servicebell.m4a',
  bellchord: 'bellchord.m4a',
  successbell: 'successbell.m4a',
};

/** Names come from outside, too: from widgets and from commands in a message. */
export function isSoundName(value: unknown): value is SoundName {
  return typeof value === 'string' && Object.hasOwn(SOUND_FILES, value);
}

/** The sound that is heard for a name: one that nobody knows beeps. */
export const toSoundName = (name: string): SoundName => (isSoundName(name) ? name : SoundName.BEEP);

export function getSoundFile(name: string): string {
  return SOUND_FILES[toSoundName(name)];
}
