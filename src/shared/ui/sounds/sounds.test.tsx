import { existsSync } from 'node:fs';
import { setLogOutput } from '@/core/log/logger';
import * as platform from '@/platform/sound';
import type { Sound } from '@/platform/sound/types';
import { getSoundFile, isSoundName, SoundName } from './catalogue';
import { playSound } from './sounds';

const warnings: string[] = [];
beforeEach(() => {
  jest.useFakeTimers();
  warnings.length = 0;
  setLogOutput((_level, _service, message) => warnings.push(message));
});
afterEach(() => {
  setLogOutput(null);
  jest.restoreAllMocks();
  jest.useRealTimers();
});

const sound = (play: Sound['play']) => ({ play, release: jest.fn() });

it('ships a file for every name, and a beep for any other', () => {
  const names = Object.values(SoundName);
  expect(names).toHaveLength(19);
  expect(names.filter((name) => !isSoundName(name) || !existsSync(`assets/sounds/${getSoundFile(name)}`))).toEqual([]);
  expect(['Beep', 'toString', 7].some(isSoundName)).toBe(false);
  expect(getSoundFile('Beep')).toBe('beep.mp3');
});

it.each<[string, Sound['play'], string[]]>([
  ['played', async () => true, []],
  ['refused', async () => false, ['Playback failed: scan']],
  ['broken', () => Promise.reject(new Error('no output')), ['Load error: scan']],
])('settles and lets go of a sound that was %s', async (_, play, expected) => {
  const loaded = sound(play);
  jest.spyOn(platform, 'loadSound').mockResolvedValue(loaded);
  await playSound('scan');
  expect(warnings).toEqual(expected);
  expect(loaded.release).toHaveBeenCalledTimes(1);
});

it('gives up after five seconds and does not play what loads later', async () => {
  const late = sound(jest.fn(async () => true));
  let load: (sound: Sound) => void = () => undefined;
  const loading = new Promise<Sound>((resolve) => {
    load = resolve;
  });
  jest.spyOn(platform, 'loadSound').mockReturnValue(loading);
  const played = playSound('scan');
  jest.advanceTimersByTime(5000);
  await played;
  load(late);
  await loading;
  await Promise.resolve();
  expect(warnings).toEqual(['Timeout: scan']);
  expect(late.play).not.toHaveBeenCalled();
  expect(late.release).toHaveBeenCalled();
});
