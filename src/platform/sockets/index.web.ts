import { clock } from '../clock/index.web';
import { inBrowser } from '../host';
import { isOffline } from '../network/index.web';
import { onReset } from '../standIns/resets';
import { openSystemSocket } from './systemSocket';
import type { OpenSocket, Socket, SocketListeners } from './types';

/** The far end of a socket that was opened in Node. */
interface SocketPeer {
  url: string;
  protocols?: string[];
  /** What the app has sent. */
  sent: string[];
  say(data: string): void;
  hangUp(code?: number, reason?: string): void;
}

type PeerAnswer = 'accept' | 'refuse' | 'ignore';

/** The code of a connection that broke without a word. */
const BROKEN = 1006;

const peers: SocketPeer[] = [];
let answer: PeerAnswer = 'accept';

const openPlayedSocket: OpenSocket = (url, protocols) => {
  let readyState: Socket['readyState'] = 0;
  let listeners: SocketListeners = {};
  const sent: string[] = [];

  const end = (code = BROKEN, reason = '') => {
    if (readyState === 3) return;
    readyState = 3;
    listeners.close?.(code, reason);
  };

  peers.push({
    url,
    protocols,
    sent,
    say: (data) => {
      if (readyState === 1) listeners.message?.(data);
    },
    hangUp: end,
  });

  clock.nextTurn(() => {
    if (readyState !== 0 || answer === 'ignore') return;
    if (answer === 'refuse' || isOffline()) {
      listeners.error?.('error');
      end();
      return;
    }
    readyState = 1;
    listeners.open?.();
  });

  return {
    get readyState() {
      return readyState;
    },
    send: (data) => {
      if (readyState !== 1) throw new Error('The socket is not open');
      sent.push(data);
    },
    close: (code = 1000, reason) => {
      if (readyState > 1) return;
      readyState = 2;
      clock.nextTurn(() => end(code, reason));
    },
    listen: (given) => {
      listeners = given;
    },
  };
};

/** Node has no WebSocket in every version that we run on, and a test wants to hold both ends. */
export const openSocket: OpenSocket = inBrowser ? openSystemSocket : openPlayedSocket;

export const socketControls = {
  /** The far ends of the sockets opened so far, oldest first. */
  socketPeers: peers as readonly SocketPeer[],
  /** How the server treats the sockets opened from now on. */
  answerSockets(given: PeerAnswer): void {
    answer = given;
  },
};

onReset(() => {
  peers.length = 0;
  answer = 'accept';
});
