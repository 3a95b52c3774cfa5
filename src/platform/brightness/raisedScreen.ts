/**
 * Raises the screen step by step and finds the way back. The brightness before is written down
 * before anything changes, so that the next start can return to it when this one was killed.
 */
import type { AppState } from '../appState/types';
import type { ScreenBrightness } from './types';

interface Screen {
  read(): Promise<number>;
  write(level: number): Promise<void>;
  /** Hands the brightness back to the system, where it takes it. */
  release?(): Promise<void>;
}

/** The brightness before the raise. */
interface Memory {
  get(): number | undefined;
  set(level: number): void;
  forget(): void;
}

const STEP_MS = 30;

export class RaisedScreen implements ScreenBrightness {
  private wanted: number | null = null;
  /** Names the change under way; a later one takes its place. */
  private change: symbol | null = null;
  private stopWatching: (() => void) | null = null;

  constructor(
    private readonly screen: Screen,
    private readonly memory: Memory,
    private readonly appState: Pick<AppState, 'watch'>,
  ) {}

  raise(level: number, durationMs: number): void {
    this.wanted = level;
    this.stopWatching ??= this.appState.watch((phase) => {
      if (phase === 'background') this.lower(0);
      if (phase === 'active' && this.wanted !== null) this.lift(this.wanted, 0);
    });
    this.lift(level, durationMs);
  }

  restore(durationMs: number): void {
    this.wanted = null;
    this.stopWatching?.();
    this.stopWatching = null;
    this.lower(durationMs);
  }

  private lift(level: number, durationMs: number): void {
    this.run(async (isCurrent) => {
      const from = await this.screen.read();
      if (!isCurrent()) return;
      if (this.memory.get() === undefined) this.memory.set(from);
      await this.move(from, level, durationMs, isCurrent);
    });
  }

  private lower(durationMs: number): void {
    this.run(async (isCurrent) => {
      const before = this.memory.get();
      if (before === undefined) return;
      // A phone that puts the app to sleep leaves no time to read first.
      const from = durationMs > 0 ? await this.screen.read() : before;
      await this.move(from, before, durationMs, isCurrent);
      if (!isCurrent()) return;
      await this.screen.release?.();
      if (isCurrent()) this.memory.forget();
    });
  }

  private async move(from: number, to: number, durationMs: number, isCurrent: () => boolean): Promise<void> {
    const steps = Math.max(1, Math.round(durationMs / STEP_MS));
    for (let step = 1; step <= steps && isCurrent(); step++) {
      if (steps > 1) await new Promise((resolve) => setTimeout(resolve, STEP_MS));
      if (isCurrent()) await this.screen.write(from + ((to - from) * step) / steps);
    }
  }

  private run(work: (isCurrent: () => boolean) => Promise<void>): void {
    const own = Symbol('change');
    this.change = own;
    // A screen that keeps its brightness still shows the code.
    work(() => this.change === own).catch(() => undefined);
  }
}
