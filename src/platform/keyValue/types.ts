/** A named store of small values. Instances opened with one id share one store and see each other's writes at once. */
export interface KeyValueStore {
  readonly id: string;
  /** Bytes that the store occupies. */
  readonly size: number;
  set(key: string, value: string | number | boolean): void;
  /** The readers answer undefined for an absent key and for a value of another kind. */
  getString(key: string): string | undefined;
  getNumber(key: string): number | undefined;
  getBoolean(key: string): boolean | undefined;
  contains(key: string): boolean;
  delete(key: string): void;
  getAllKeys(): string[];
  clearAll(): void;
}

export type OpenKeyValueStore = (id: string, encryptionKey?: string) => KeyValueStore;

/** The plain asynchronous storage that the previous app generation used; read once and emptied. */
export interface LegacyStorage {
  getItem(key: string): Promise<string | null>;
  removeItem(key: string): Promise<void>;
}
