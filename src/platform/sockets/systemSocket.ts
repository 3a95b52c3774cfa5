import type { OpenSocket, Socket, SocketListeners } from './types';

const READY_STATES: ReadonlyArray<Socket['readyState']> = [0, 1, 2, 3];

export const openSystemSocket: OpenSocket = (url, protocols) => {
  const socket = new WebSocket(url, protocols);
  let listeners: SocketListeners = {};
  socket.onopen = () => listeners.open?.();
  socket.onmessage = ({ data }) => listeners.message?.(String(data));
  socket.onerror = (event) => listeners.error?.(event.type);
  socket.onclose = ({ code, reason }) => listeners.close?.(code ?? 0, reason ?? '');
  return {
    get readyState() {
      return READY_STATES[socket.readyState] ?? 3;
    },
    send: (data) => socket.send(data),
    close: (code, reason) => socket.close(code, reason),
    listen: (given) => {
      listeners = given;
    },
  };
};
