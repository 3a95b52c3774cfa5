/**
 * Keeps the app's sockets open. Owners know a socket by its id and follow it on the event bus;
 * one that drops is opened again under the same id, after longer and longer waits, which pause
 * while the phone has no network.
 */

import { type EventBus, globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { generateId, randomHexId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { Address } from '@/platform/address';
import { openSocket } from '@/platform/sockets';
import type { Socket } from '@/platform/sockets/types';
import { backoffDelay } from '../api/retry';
import { NetworkMonitor } from '../network/networkMonitor';
import type { SocketOptions } from './types';

const MAX_RECONNECT_ATTEMPTS = 5;
const OPEN_TIMEOUT_MS = 10_000;
const OPEN = 1;
const EMITTER = 'WebSocketClient';

interface Connection {
  readonly id: string;
  readonly url: Address;
  readonly protocols?: string[];
  readonly options: SocketOptions;
  socket: Socket;
  reconnectAttempts: number;
  reconnectTimer?: ReturnType<typeof setTimeout>;
  awaitingNetwork: boolean;
  /** Closed by its owner, or given up. */
  disposed: boolean;
}

/** What happens on a socket, as its client's emitter and as the whole app hears of it. */
const EVENTS = {
  open: ['socket:open', Events.SOCKET_OPEN],
  message: ['socket:message', Events.SOCKET_MESSAGE],
  error: ['socket:error', Events.SOCKET_ERROR],
  close: ['socket:close', Events.SOCKET_CLOSE],
} as const;

const log = logger(EMITTER);

function parseMessage(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

export class WebSocketClient {
  private readonly connections = new Map<string, Connection>();
  private readonly subscriptions: ReadonlyArray<() => void>;
  private isOnline = NetworkMonitor.getCurrentState()?.isConnected ?? true;

  constructor(private readonly eventEmitter: EventBus = globalEventEmitter) {
    this.subscriptions = [
      globalEventEmitter.on(Events.NETWORK_ONLINE, () => this.followNetwork(true)),
      globalEventEmitter.on(Events.NETWORK_OFFLINE, () => this.followNetwork(false)),
      globalEventEmitter.on(Events.NETWORK_CHANGED, ({ isConnected }) => this.followNetwork(isConnected)),
    ];
  }

  /** The id of the socket once it is open. One that does not open is given up. */
  async connect(url: Address, protocols?: string[], options: SocketOptions = {}): Promise<string> {
    // Pages speak on their sockets by nothing but the id, and record ids follow each other.
    const id = generateId() + randomHexId(16);
    const socket = openSocket(url, protocols);
    const connection: Connection = {
      id,
      url,
      protocols,
      options,
      socket,
      reconnectAttempts: 0,
      awaitingNetwork: false,
      disposed: false,
    };
    this.connections.set(id, connection);
    try {
      await this.untilOpen(connection, socket);
      return id;
    } catch (cause) {
      this.close(id);
      throw cause;
    }
  }

  /** A text goes out as it is, anything else as JSON. */
  async send(id: string, message: unknown): Promise<void> {
    const connection = this.connections.get(id);
    if (!connection) throw new Error(`Socket not found: ${id}`);
    if (connection.socket.readyState !== OPEN) throw new Error(`Socket not connected: ${id}`);
    connection.socket.send(typeof message === 'string' ? message : JSON.stringify(message));
  }

  close(id: string): void {
    const connection = this.connections.get(id);
    if (!connection) return;
    this.forget(connection);
    connection.socket.close();
  }

  /** Closes the sockets of one owner, or all of them. */
  clean(source?: string): void {
    for (const { id, options } of [...this.connections.values()]) {
      if (!source || options.source === source) this.close(id);
    }
  }

  cleanup(): void {
    this.clean();
    for (const unsubscribe of this.subscriptions) unsubscribe();
  }

  /** Attaches the socket's listeners for good; settles when it has opened, failed or taken too long. */
  private untilOpen(connection: Connection, socket: Socket): Promise<void> {
    return new Promise((resolve, reject) => {
      const fail = (reason: string) => {
        clearTimeout(timer);
        reject(new Error(`WebSocket connection ${reason}`));
      };
      const timer = setTimeout(() => fail('timeout'), OPEN_TIMEOUT_MS);
      // A socket that was given up for a newer one has nothing more to say.
      const isCurrent = () => connection.socket === socket;
      socket.listen({
        open: () => {
          clearTimeout(timer);
          resolve();
          if (!isCurrent() || connection.disposed) return;
          connection.reconnectAttempts = 0;
          this.publish(connection, 'open');
        },
        message: (text) => {
          if (!isCurrent() || connection.disposed) return;
          this.publish(connection, 'message', { message: text }, { message: parseMessage(text) });
        },
        error: (error) => {
          fail(`failed: ${error}`);
          if (!isCurrent()) return;
          log.warn(`Error: ${connection.id}`);
          this.publish(connection, 'error', { error });
        },
        close: (code, reason) => {
          fail('failed: close');
          if (!isCurrent()) return;
          this.publish(connection, 'close', { code, reason });
          this.goOn(connection, reason);
        },
      });
    });
  }

  private publish(
    { id, options }: Connection,
    what: keyof typeof EVENTS,
    facts: PlainObject = {},
    ownFacts: PlainObject = facts,
  ): void {
    const [ownEvent, event] = EVENTS[what];
    this.eventEmitter.emit(ownEvent, { id, ...ownFacts });
    globalEventEmitter.emit(event, { id, ...facts, socketSource: options.source }, EMITTER);
  }

  /** After a loss: the next attempt, or the end. */
  private goOn(connection: Connection, reason = ''): void {
    const { id, options, reconnectAttempts, reconnectTimer, awaitingNetwork, disposed } = connection;
    if (disposed) return;
    // A refused sign-in is refused again.
    if (reason.includes('401') || reason.includes('Unauthorized')) {
      this.forget(connection);
      return;
    }
    // The close and the failure of one attempt both come here; the first decides.
    if (reconnectTimer !== undefined || awaitingNetwork) return;
    if (reconnectAttempts < (options.retries ?? MAX_RECONNECT_ATTEMPTS)) {
      this.scheduleReconnect(connection);
    } else {
      log.warn(`Max reconnection attempts reached: ${id}`);
      this.forget(connection);
    }
  }

  private scheduleReconnect(connection: Connection): void {
    if (!this.isOnline) {
      connection.awaitingNetwork = true;
      return;
    }
    const delayMs = backoffDelay(connection.reconnectAttempts);
    connection.reconnectAttempts += 1;
    connection.reconnectTimer = setTimeout(() => void this.reconnect(connection), delayMs);
  }

  private async reconnect(connection: Connection): Promise<void> {
    connection.reconnectTimer = undefined;
    const { id, url, protocols } = connection;
    const socket = openSocket(url, protocols);
    connection.socket = socket;
    try {
      await this.untilOpen(connection, socket);
    } catch (cause) {
      // One that only took too long could still open beside the next.
      socket.close();
      if (!connection.disposed) log.warn(`Reconnection failed: ${id}`, {}, cause);
      this.goOn(connection);
    }
  }

  private forget(connection: Connection): void {
    connection.disposed = true;
    clearTimeout(connection.reconnectTimer);
    connection.reconnectTimer = undefined;
    this.connections.delete(connection.id);
  }

  private followNetwork(isOnline: boolean): void {
    if (isOnline === this.isOnline) return;
    this.isOnline = isOnline;
    for (const connection of this.connections.values()) {
      if (!isOnline && connection.reconnectTimer !== undefined) {
        // Time without a network uses up no attempt.
        clearTimeout(connection.reconnectTimer);
        connection.reconnectTimer = undefined;
        connection.reconnectAttempts = Math.max(0, connection.reconnectAttempts - 1);
        connection.awaitingNetwork = true;
      } else if (isOnline && connection.awaitingNetwork) {
        connection.awaitingNetwork = false;
        this.scheduleReconnect(connection);
      }
    }
  }
}
