/**
 * Live connections: the line in front of the ramen bar, those of the push service, and an echo at every other address.
 * Faults know them as "Socket" and their path.
 */
import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Faults } from './faults';
import { WebSocketPeer } from './webSocket';

const PATHS = /^\/(sales|membership|push)\b/;
/** How long a bowl takes. */
const BOWL_MS = 20_000;

const serving = (now = Date.now()): number => 100 + (Math.floor(now / BOWL_MS) % 900);

function followLine(socket: WebSocketPeer): void {
  const tell = (more: object = {}) => socket.say(JSON.stringify({ serving: serving(), ...more }));
  const timer = setInterval(tell, BOWL_MS);
  timer.unref();
  socket.onEnd = () => clearInterval(timer);
  socket.onText = (text) => {
    if (text.includes('"take"')) tell({ yours: serving() + 4 });
  };
  tell();
}

export class Sockets {
  private readonly open = new Map<WebSocketPeer, string>();
  /** By path: what nobody has heard yet. */
  private readonly kept = new Map<string, string[]>();

  constructor(
    server: Server,
    private readonly faults: Faults,
  ) {
    server.on('upgrade', (request, stream) => void this.accept(request, stream));
  }

  private async accept(request: IncomingMessage, stream: Duplex): Promise<void> {
    const { pathname } = new URL(request.url ?? '/', 'http://backend');
    for (const fault of this.faults.take(`Socket${pathname}`)) {
      if (fault.kind === 'delay') await wait(fault.ms);
      else if (fault.kind === 'status') stream.end(`HTTP/1.1 ${fault.status} Refused\r\nConnection: close\r\n\r\n`);
      else stream.destroy();
    }
    if (!stream.writable) return;
    if (!PATHS.test(pathname)) return void stream.end('HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n');
    const socket = new WebSocketPeer(request, stream);
    this.open.set(socket, pathname);
    stream.on('close', () => this.open.delete(socket));
    for (const text of this.kept.get(pathname) ?? []) socket.say(text);
    this.kept.delete(pathname);
    if (pathname === '/sales/umaroku') followLine(socket);
    else socket.onText = (text) => socket.say(text);
  }

  /** Says it to whoever is connected there, else to the next one. */
  deliver(path: string, text: string): void {
    const listening = [...this.open].filter(([, open]) => open === path);
    for (const [socket] of listening) socket.say(text);
    if (listening.length === 0) this.kept.set(path, [...(this.kept.get(path) ?? []), text]);
  }

  dropAll(): void {
    for (const socket of this.open.keys()) socket.drop();
  }

  /** What was ordered for all connections whose path begins so: something to say, a loss or a goodbye. */
  obey(order: PlainObject): void {
    for (const [socket, path] of this.open) {
      if (!path.startsWith(String(order.socket))) continue;
      if (order.say !== undefined) socket.say(isObject(order.say) ? JSON.stringify(order.say) : String(order.say));
      if (order.drop) socket.drop();
      if (typeof order.close === 'string') socket.close(order.close);
    }
  }
}
