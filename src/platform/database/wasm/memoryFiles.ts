import type { FilePlace, OpenFile } from './files';

export const BLOCK_BYTES = 65536;

/** Cuts a file's bytes; the last block has room to grow. */
function toBlocks(bytes: Uint8Array): Uint8Array[] {
  const blocks: Uint8Array[] = [];
  for (let start = 0; start < bytes.length; start += BLOCK_BYTES) {
    blocks.push(bytes.subarray(start, start + BLOCK_BYTES));
  }
  const last = blocks.pop();
  if (!last) return [];
  const whole = new Uint8Array(BLOCK_BYTES);
  whole.set(last);
  return [...blocks, whole];
}

/**
 * A file held in memory that knows which of its blocks were written since it was last kept.
 * It is in blocks there, too: a file that grows need not be copied.
 */
export class MemoryFile implements OpenFile {
  readonly changedBlocks = new Set<number>();
  size: number;
  isOpen = false;
  private readonly blocks: Uint8Array[];

  constructor(
    bytes: Uint8Array = new Uint8Array(0),
    private readonly onChange: () => void = () => undefined,
  ) {
    this.size = bytes.length;
    this.blocks = toBlocks(bytes);
  }

  read(target: Uint8Array, position: number): number {
    const length = Math.max(0, Math.min(target.length, this.size - position));
    for (let done = 0; done < length; ) {
      const start = (position + done) % BLOCK_BYTES;
      const end = Math.min(BLOCK_BYTES, start + length - done);
      const block = this.blocks[Math.floor((position + done) / BLOCK_BYTES)];
      if (block) target.set(block.subarray(start, end), done);
      else target.fill(0, done, done + end - start);
      done += end - start;
    }
    return length;
  }

  write(source: Uint8Array, position: number): void {
    for (let done = 0; done < source.length; ) {
      const index = Math.floor((position + done) / BLOCK_BYTES);
      const start = (position + done) % BLOCK_BYTES;
      const part = source.subarray(done, done + BLOCK_BYTES - start);
      this.blocks[index] ??= new Uint8Array(BLOCK_BYTES);
      this.blocks[index].set(part, start);
      this.changedBlocks.add(index);
      done += part.length;
    }
    this.size = Math.max(this.size, position + source.length);
    this.onChange();
  }

  truncate(size: number): void {
    this.size = size;
    this.blocks.length = Math.min(this.blocks.length, Math.ceil(size / BLOCK_BYTES));
    this.blocks[Math.floor(size / BLOCK_BYTES)]?.fill(0, size % BLOCK_BYTES);
    this.onChange();
  }

  block(index: number): Uint8Array {
    return this.part(index * BLOCK_BYTES, Math.min((index + 1) * BLOCK_BYTES, this.size));
  }

  copy(): Uint8Array {
    return this.part(0, this.size);
  }

  sync(): void {}

  close(): void {
    this.isOpen = false;
  }

  private part(start: number, end: number): Uint8Array {
    const bytes = new Uint8Array(end - start);
    this.read(bytes, start);
    return bytes;
  }
}

export class MemoryFiles implements FilePlace {
  readonly held = new Map<string, MemoryFile>();

  open(path: string): MemoryFile {
    const file = this.held.get(path) ?? new MemoryFile();
    this.held.set(path, file);
    file.isOpen = true;
    return file;
  }

  exists(path: string): boolean {
    return this.held.has(path);
  }

  delete(path: string): void {
    this.held.delete(path);
  }
}
