/**
 * The far end of a WebSocket, as much of it as browsers and phones use: texts both ways, pings and
 * an orderly close.
 */
import { createHash } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';

/** Given by the protocol. */
const KEY_SUFFIX = '258EAFA5-E914-47DA-95CA-C5AB0DC85B11';
const Opcode = { MORE: 0, TEXT: 1, CLOSE: 8, PING: 9, PONG: 10 } as const;
const NORMAL_CLOSE = 1000;

interface Frame {
  isLast: boolean;
  opcode: number;
  content: Buffer;
  size: number;
}

function readFrame(bytes: Buffer): Frame | null {
  if (bytes.length < 6) return null;
  const [first = 0, second = 0] = bytes;
  const short = second & 0x7f;
  const lengthBytes = short === 127 ? 8 : short === 126 ? 2 : 0;
  if (bytes.length < 6 + lengthBytes) return null;
  const length = lengthBytes ? Number(bytes.readUIntBE(lengthBytes === 8 ? 4 : 2, lengthBytes === 8 ? 6 : 2)) : short;
  const start = 2 + lengthBytes + 4;
  if (bytes.length < start + length) return null;
  const mask = bytes.subarray(start - 4, start);
  const content = Buffer.from(bytes.subarray(start, start + length).map((byte, at) => byte ^ (mask[at % 4] ?? 0)));
  return { isLast: (first & 0x80) !== 0, opcode: first & 0x0f, content, size: start + length };
}

function frame(opcode: number, content: Buffer): Buffer {
  const { length } = content;
  if (length < 126) return Buffer.concat([Buffer.from([0x80 | opcode, length]), content]);
  // Browsers refuse a length that is written longer than it need be.
  if (length < 2 ** 16) return Buffer.concat([Buffer.from([0x80 | opcode, 126, length >> 8, length & 0xff]), content]);
  const head = Buffer.alloc(10);
  head.writeUInt8(0x80 | opcode, 0);
  head.writeUInt8(127, 1);
  head.writeBigUInt64BE(BigInt(length), 2);
  return Buffer.concat([head, content]);
}

export class WebSocketPeer {
  onText: (text: string) => void = () => undefined;
  onEnd: () => void = () => undefined;
  private unread = Buffer.alloc(0);
  private parts: Buffer[] = [];

  constructor(
    request: IncomingMessage,
    private readonly stream: Duplex,
  ) {
    const key = `${request.headers['sec-websocket-key']}${KEY_SUFFIX}`;
    const [protocol] = request.headers['sec-websocket-protocol']?.split(/, */) ?? [];
    const head = [
      'HTTP/1.1 101 Switching Protocols',
      'Upgrade: websocket',
      'Connection: Upgrade',
      `Sec-WebSocket-Accept: ${createHash('sha1').update(key).digest('base64')}`,
      ...(protocol ? [`Sec-WebSocket-Protocol: ${protocol}`] : []),
    ];
    stream.write(`${head.join('\r\n')}\r\n\r\n`);
    stream.on('data', (bytes: Buffer) => this.read(bytes));
    stream.on('close', () => this.onEnd());
    // A phone that goes away without a word; the close follows.
    stream.on('error', () => undefined);
  }

  private read(bytes: Buffer): void {
    this.unread = Buffer.concat([this.unread, bytes]);
    for (let next = readFrame(this.unread); next; next = readFrame(this.unread)) {
      this.unread = this.unread.subarray(next.size);
      this.take(next);
    }
  }

  private take({ opcode, content, isLast }: Frame): void {
    if (opcode === Opcode.CLOSE) this.stream.end(frame(Opcode.CLOSE, content));
    if (opcode === Opcode.PING) this.stream.write(frame(Opcode.PONG, content));
    if (opcode !== Opcode.TEXT && opcode !== Opcode.MORE) return;
    this.parts.push(content);
    if (!isLast) return;
    const text = Buffer.concat(this.parts).toString();
    this.parts = [];
    this.onText(text);
  }

  say(text: string): void {
    this.stream.write(frame(Opcode.TEXT, Buffer.from(text)));
  }

  close(reason = '', code = NORMAL_CLOSE): void {
    const head = Buffer.alloc(2);
    head.writeUInt16BE(code);
    this.stream.end(frame(Opcode.CLOSE, Buffer.concat([head, Buffer.from(reason)])));
  }

  /** Without a goodbye, as a dead network does it. */
  drop(): void {
    this.stream.destroy();
  }
}
