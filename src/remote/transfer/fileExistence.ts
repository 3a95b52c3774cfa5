import { files } from '@/platform/files';

/** Remembers for each path whether there is a file, until whoever changes files says otherwise. */
export class FileExistenceCache {
  private readonly answers = new Map<string, boolean>();
  private readonly pending = new Map<string, Promise<boolean>>();

  async check(path: string): Promise<boolean> {
    const known = this.answers.get(path);
    if (known !== undefined) return known;
    const asked = this.pending.get(path) ?? this.ask(path);
    try {
      return await asked;
    } catch {
      return false;
    }
  }

  invalidate(path: string): void {
    this.answers.delete(path);
    this.pending.delete(path);
  }

  /** Every path that holds the text, or matches the expression. */
  invalidatePattern(pattern: string | RegExp): void {
    const matches = (path: string) =>
      typeof pattern === 'string' ? path.includes(pattern) : path.search(pattern) >= 0;
    for (const path of [...this.answers.keys(), ...this.pending.keys()]) {
      if (matches(path)) this.invalidate(path);
    }
  }

  clear(): void {
    this.answers.clear();
    this.pending.clear();
  }

  private ask(path: string): Promise<boolean> {
    const asked = files.exists(path);
    this.pending.set(path, asked);
    const settle = (exists?: boolean) => {
      // Forgotten meanwhile: the file may have come or gone since the question.
      if (this.pending.get(path) !== asked) return;
      this.pending.delete(path);
      if (exists !== undefined) this.answers.set(path, exists);
    };
    asked.then(settle, () => settle());
    return asked;
  }
}
