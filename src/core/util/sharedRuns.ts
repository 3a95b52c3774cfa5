/** Does the work of a key once at a time: whoever asks for it meanwhile gets the same answer. */
export class SharedRuns<Answer> {
  private readonly running = new Map<string, Promise<Answer>>();

  run(key: string, work: () => Promise<Answer>): Promise<Answer> {
    const run = this.running.get(key) ?? work().finally(() => this.running.delete(key));
    this.running.set(key, run);
    return run;
  }
}
