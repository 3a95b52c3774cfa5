export interface NetworkState {
  isConnected: boolean;
  /** Null while the system has not found out. */
  isInternetReachable: boolean | null;
  /** "wifi", "cellular", "ethernet", "none", "unknown", … */
  type: string;
}

export interface Network {
  read(): Promise<NetworkState>;
  /** Tells the present state first, then every change. Returns the unsubscribe function. */
  watch(listener: (state: NetworkState) => void): () => void;
}
