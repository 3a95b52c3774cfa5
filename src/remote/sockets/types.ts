export interface SocketOptions {
  /** Names the owner, whose sockets can be closed together. */
  source?: string;
  /** Reconnections before the socket is given up; 5 without it. */
  retries?: number;
}
