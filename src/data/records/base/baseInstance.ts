import type { Stored } from '@/platform/database/types';
import type { BaseModel } from './baseModel';

/** A read-only view over one stored record. Subclasses name its model and add what is computed from it. */
export abstract class BaseInstance<T> {
  static readonly model: typeof BaseModel;

  constructor(readonly instance: Stored<T>) {
    // The record may come straight from the database, where JSON fields are still texts.
    (this.constructor as typeof BaseInstance).model.setupStringifyObjectsWrappers(instance);
  }

  get object(): Stored<T> {
    return this.instance;
  }

  toJSON(): Record<string, unknown> {
    return this.instance.toJSON();
  }
}
