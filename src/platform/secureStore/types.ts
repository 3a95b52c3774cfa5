export interface StoredCredentials {
  username: string;
  password: string;
}

export interface SecureStoreOptions {
  accessible?: string;
  accessControl?: string;
  authenticationPrompt?: string;
}

/** The phone's credential store. Every operation throws on failure; an absent entry is null or a quiet no-op. */
export interface SecureStore {
  set(server: string, username: string, password: string, options?: SecureStoreOptions): Promise<void>;
  get(server: string, options?: SecureStoreOptions): Promise<StoredCredentials | null>;
  delete(server: string): Promise<void>;
  /** Entries of the previous app generation: kept by service name, apart from the ones above. */
  readonly legacy: {
    services(): Promise<string[]>;
    get(service: string): Promise<StoredCredentials | null>;
    delete(service: string): Promise<void>;
  };
}
