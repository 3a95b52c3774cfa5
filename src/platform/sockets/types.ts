import type { Address } from '../address';

export interface SocketListeners {
  open?: () => void;
  message?: (data: string) => void;
  error?: (message: string) => void;
  close?: (code: number, reason: string) => void;
}

export interface Socket {
  /** 0 connecting, 1 open, 2 closing, 3 closed. */
  readonly readyState: 0 | 1 | 2 | 3;
  send(data: string): void;
  close(code?: number, reason?: string): void;
  /** Replaces the listeners; an empty record removes them. */
  listen(listeners: SocketListeners): void;
}

export type OpenSocket = (url: Address, protocols?: string[]) => Socket;
