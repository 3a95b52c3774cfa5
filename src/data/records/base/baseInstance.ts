import type { Stored } from '@/platform/database/types';

/** A read-only view over one stored record. Subclasses add the values that screens compute from it. */
export abstract class BaseInstance<T> {
  constructor(readonly instance: Stored<T>) {}

  get object(): Stored<T> {
    return this.instance;
  }

  toJSON(): Record<string, unknown> {
    return this.instance.toJSON();
  }
}
