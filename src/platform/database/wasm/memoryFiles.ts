import type { FilePlace, OpenFile } from './files';

export const BLOCK_BYTES = 65536;

/** A file held in memory that knows which of its blocks were written since it was last kept. */
export class MemoryFile implements OpenFile {
  readonly changedBlocks = new Set<number>();
  size: number;
  isOpen = false;

  constructor(
    private bytes: Uint8Array = new Uint8Array(0),
    private readonly onChange: () => void = () => undefined,
  ) {
    this.size = bytes.length;
  }

  read(target: Uint8Array, position: number): number {
    const found = this.bytes.subarray(position, Math.min(position + target.length, this.size));
    target.set(found);
    return found.length;
  }

  write(source: Uint8Array, position: number): void {
    const end = position + source.length;
    if (end > this.bytes.length) {
      const grown = new Uint8Array(Math.max(end, this.bytes.length * 1.5, BLOCK_BYTES));
      grown.set(this.bytes);
      this.bytes = grown;
    }
    this.bytes.set(source, position);
    this.size = Math.max(this.size, end);
    for (let block = Math.floor(position / BLOCK_BYTES); block * BLOCK_BYTES < end; block++) {
      this.changedBlocks.add(block);
    }
    this.onChange();
  }

  truncate(size: number): void {
    this.bytes.fill(0, size, this.size);
    this.size = size;
    this.onChange();
  }

  block(index: number): Uint8Array {
    return this.bytes.slice(index * BLOCK_BYTES, Math.min((index + 1) * BLOCK_BYTES, this.size));
  }

  copy(): Uint8Array {
    return this.bytes.slice(0, this.size);
  }

  sync(): void {}

  close(): void {
    this.isOpen = false;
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
