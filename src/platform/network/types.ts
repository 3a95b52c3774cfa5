/** What the system tells of the connection; each system leaves out or withholds some of it. */
interface NetworkDetails {
  /** Name of the Wi-Fi network; Android tells it only with permission for the location. */
  ssid?: string | null;
  ipAddress?: string | null;
  subnet?: string | null;
  cellularGeneration?: string | null;
  isConnectionExpensive?: boolean;
}

export interface NetworkState {
  isConnected: boolean;
  /** Null while the system has not found out. */
  isInternetReachable: boolean | null;
  /** "wifi", "cellular", "ethernet", "none", "unknown", … */
  type: string;
  details?: NetworkDetails;
}

export interface Network {
  read(): Promise<NetworkState>;
  /** Tells the present state first, then every change. Returns the unsubscribe function. */
  watch(listener: (state: NetworkState) => void): () => void;
}
