/**
 * Synthesises the app's sounds into assets/sounds: short, quiet, and of one family, because
 * they are heard at a counter and in a pocket.
 *
 *   npx tsx tools/sounds/build.ts
 *
 * Needs ffmpeg, a system package, to encode them; the results are committed, so only who
 * changes a sound needs it.
 */
import { spawnSync } from 'node:child_process';
import { SOUND_FILES, type SoundName } from '../../src/shared/ui/sounds/catalogue';

const RATE = 44_100;
const PEAK = 0.4;

interface Partial {
  /** Against the note's own frequency and level. */
  readonly ratio: number;
  readonly level: number;
  /** Seconds until it has faded to a third. */
  readonly decay: number;
}

const VOICES = {
  /** A wooden bar: warm, over soon. */
  marimba: [
    { ratio: 1, level: 1, decay: 0.16 },
    { ratio: 3.93, level: 0.22, decay: 0.04 },
    { ratio: 9.2, level: 0.06, decay: 0.015 },
  ],
  /** A small bell with its slightly false overtones. */
  bell: [
    { ratio: 1, level: 1, decay: 0.3 },
    { ratio: 2.01, level: 0.45, decay: 0.2 },
    { ratio: 2.99, level: 0.25, decay: 0.12 },
    { ratio: 5.42, level: 0.12, decay: 0.08 },
  ],
  soft: [
    { ratio: 1, level: 1, decay: 0.2 },
    { ratio: 2, level: 0.12, decay: 0.12 },
  ],
  blip: [
    { ratio: 1, level: 1, decay: 0.035 },
    { ratio: 2, level: 0.25, decay: 0.02 },
  ],
  /** A coin on a counter. */
  coin: [
    { ratio: 1, level: 0.8, decay: 0.09 },
    { ratio: 1.34, level: 0.6, decay: 0.12 },
    { ratio: 2.71, level: 0.4, decay: 0.05 },
  ],
  /** A drawer that opens: low and dull. */
  thud: [
    { ratio: 1, level: 1, decay: 0.03 },
    { ratio: 1.61, level: 0.7, decay: 0.02 },
    { ratio: 4.3, level: 0.2, decay: 0.008 },
  ],
} as const satisfies Record<string, readonly Partial[]>;

interface Note {
  readonly voice: keyof typeof VOICES;
  readonly pitch: string;
  /** Seconds from the start of the sound. */
  readonly at: number;
  readonly level: number;
}

/** Notes one after the other, `gap` seconds apart; with a gap of 0 they are a chord. */
function play(voice: Note['voice'], pitches: string, gap = 0, at = 0, level = 1): Note[] {
  return pitches.split(' ').map((pitch, index) => ({ voice, pitch, at: at + index * gap, level }));
}

const SCORES: Readonly<Record<SoundName, readonly Note[]>> = {
  beep: play('blip', 'B6'),
  chord: play('soft', 'C5 E5 G5', 0.015),
  notify: play('marimba', 'G5 C6', 0.12),
  scan: [...play('blip', 'E6'), ...play('blip', 'B6', 0, 0.06)],
  wifion: play('blip', 'C6 E6 G6', 0.07),
  achieved: play('bell', 'C5 E5 G5 C6', 0.09),
  success: [...play('marimba', 'E5 A5', 0.11), ...play('bell', 'E6', 0, 0.22, 0.5)],
  correct: play('marimba', 'G5 D6', 0.09),
  done: play('soft', 'C6'),
  happy: play('marimba', 'C5 E5 G5 E5 C6', 0.085),
  magic: play('bell', 'C6 D6 E6 G6 A6 C7 D7 E7', 0.045, 0, 0.6),
  completed: play('soft', 'E5 B5', 0.1),
  fail: play('soft', 'E4 C4', 0.16),
  cash: [...play('coin', 'E7 G7 D7', 0.07), ...play('coin', 'A7', 0, 0.26, 0.6)],
  cashier: [...play('thud', 'C3 G2', 0.06), ...play('bell', 'E6 B6', 0, 0.14, 0.7)],
  upsell: play('marimba', 'A5 C#6 E6', 0.07),
  servicebell: play('bell', 'D6'),
  bellchord: play('bell', 'C5 G5 E6', 0.02),
  successbell: play('bell', 'G5 C6', 0.13),
};

const SEMITONES: Readonly<Record<string, number>> = { C: -9, D: -7, E: -5, F: -4, G: -2, A: 0, B: 2 };

function frequencyOf(pitch: string): number {
  const [, letter = 'A', sharp, octave] = /^([A-G])(#?)(\d)$/.exec(pitch) ?? [];
  return 440 * 2 ** (Number(octave) - 4 + ((SEMITONES[letter] ?? 0) + (sharp ? 1 : 0)) / 12);
}

/** Low notes ring longer, as on any instrument. */
function stretchOf(frequency: number): number {
  return (880 / frequency) ** 0.35;
}

function render(notes: readonly Note[]): Float32Array {
  const length = Math.max(
    ...notes.map(({ voice, pitch, at }) => {
      const ringing = Math.max(...VOICES[voice].map(({ decay }) => decay));
      return at + ringing * stretchOf(frequencyOf(pitch)) * 4;
    }),
  );
  const samples = new Float32Array(Math.ceil(length * RATE));
  for (const { voice, pitch, at, level } of notes) {
    const frequency = frequencyOf(pitch);
    const start = Math.round(at * RATE);
    for (const partial of VOICES[voice]) {
      const decay = partial.decay * stretchOf(frequency);
      for (let index = start; index < samples.length; index++) {
        const time = (index - start) / RATE;
        // Four milliseconds to full level: a harder start would click.
        const envelope = Math.min(1, time / 0.004) * Math.exp(-time / decay);
        samples[index] =
          (samples[index] ?? 0) +
          level * partial.level * envelope * Math.sin(2 * Math.PI * frequency * partial.ratio * time);
      }
    }
  }
  const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  const fade = 0.05 * RATE;
  return samples.map((sample, index) => ((sample * PEAK) / loudest) * Math.min(1, (samples.length - index) / fade));
}

function encode(samples: Float32Array, file: string): void {
  const codec = file.endsWith('.mp3') ? ['-c:a', 'libmp3lame'] : ['-c:a', 'aac', '-movflags', '+faststart'];
  const input = ['-f', 'f32le', '-ar', String(RATE), '-ac', '1', '-i', 'pipe:0'];
  const options = ['-b:a', '80k', '-map_metadata', '-1', '-fflags', '+bitexact', '-flags:a', '+bitexact'];
  const { status, error, stderr } = spawnSync('ffmpeg', ['-y', '-v', 'error', ...input, ...codec, ...options, file], {
    input: Buffer.from(samples.buffer),
  });
  if (error || status !== 0) throw error ?? new Error(`${file}: ${stderr}`);
}

for (const [name, file] of Object.entries(SOUND_FILES) as [SoundName, string][]) {
  const samples = render(SCORES[name]);
  encode(samples, `assets/sounds/${file}`);
  console.log(`${file.padEnd(16)} ${(samples.length / RATE).toFixed(2)} s`);
}
