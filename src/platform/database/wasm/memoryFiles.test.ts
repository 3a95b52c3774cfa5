import { BLOCK_BYTES, MemoryFile } from './memoryFiles';

it('reads what was written across its blocks, and zeros where nothing was', () => {
  const first = new Uint8Array(100).fill(7);
  const file = new MemoryFile(first.slice());
  const expected = new Uint8Array(BLOCK_BYTES * 5);
  expected.set(first);
  const write = (position: number, length: number, value: number) => {
    file.write(new Uint8Array(length).fill(value), position);
    expected.fill(value, position, position + length);
  };
  const truncate = (size: number) => {
    file.truncate(size);
    expected.fill(0, size);
  };

  write(BLOCK_BYTES - 10, BLOCK_BYTES + 20, 1);
  write(BLOCK_BYTES * 4, 50, 2);
  expect(file.copy()).toEqual(expected.slice(0, BLOCK_BYTES * 4 + 50));
  expect([...file.changedBlocks]).toEqual([0, 1, 2, 4]);

  truncate(BLOCK_BYTES + 5);
  truncate(BLOCK_BYTES);
  write(BLOCK_BYTES * 2 - 1, 1, 3);
  expect(file.copy()).toEqual(expected.slice(0, BLOCK_BYTES * 2));
  expect(file.block(1)).toEqual(expected.slice(BLOCK_BYTES, BLOCK_BYTES * 2));

  const target = new Uint8Array(20).fill(9);
  expect(file.read(target, BLOCK_BYTES * 2 - 1)).toBe(1);
  expect([...target.slice(0, 2)]).toEqual([3, 9]);
});
