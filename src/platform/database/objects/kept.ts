/** Texts that were built once and never again make room for others. */
const KEPT = 300;

/** A cache of what texts were turned into, oldest out first. */
export class Kept<T> {
  private readonly values = new Map<string, T>();

  constructor(private readonly release: (value: T) => void = () => undefined) {}

  get(text: string, make: () => T): T {
    const known = this.values.get(text);
    if (known !== undefined) return known;
    const made = make();
    this.values.set(text, made);
    if (this.values.size > KEPT) {
      const [oldest] = this.values;
      if (oldest) {
        this.release(oldest[1]);
        this.values.delete(oldest[0]);
      }
    }
    return made;
  }

  clear(): void {
    for (const value of this.values.values()) this.release(value);
    this.values.clear();
  }
}
