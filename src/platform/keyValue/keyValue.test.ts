import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openKeyValueStore } from '@/platform/keyValue';

describe('key-value store', () => {
  const store = openKeyValueStore('kinds');

  it.each([
    { value: 'text', kind: 'string' },
    { value: '', kind: 'string' },
    { value: '12', kind: 'string' },
    { value: '\u0001n12', kind: 'string' },
    { value: 0, kind: 'number' },
    { value: 1.5e300, kind: 'number' },
    { value: false, kind: 'boolean' },
  ])('reads $value back as a $kind and as nothing else', ({ value, kind }) => {
    store.set('key', value);
    expect(store.getString('key')).toBe(kind === 'string' ? value : undefined);
    expect(store.getNumber('key')).toBe(kind === 'number' ? value : undefined);
    expect(store.getBoolean('key')).toBe(kind === 'boolean' ? value : undefined);
  });

  it('shares a store between instances of one id and no other', () => {
    const first = openKeyValueStore('shared');
    const second = openKeyValueStore('shared');
    const other = openKeyValueStore('shared/more');
    other.set('key', 'other');
    first.set('key', 'value');
    expect(second.getString('key')).toBe('value');
    second.clearAll();
    expect(first.contains('key')).toBe(false);
    expect(first.getAllKeys()).toEqual([]);
    expect(other.getString('key')).toBe('other');
  });

  it('finds after a restart what the process before it wrote into the data folder', () => {
    const folder = mkdtempSync(join(tmpdir(), 'orvik-values-'));
    process.env.ORVIK_DATA_DIR = folder;
    const startProcess = () => {
      let open = openKeyValueStore;
      jest.isolateModules(() => {
        open = jest.requireActual<typeof import('@/platform/keyValue')>('@/platform/keyValue').openKeyValueStore;
      });
      return open('kept');
    };
    try {
      startProcess().set('cursor', 42);
      expect(startProcess().getNumber('cursor')).toBe(42);
    } finally {
      delete process.env.ORVIK_DATA_DIR;
      rmSync(folder, { recursive: true });
    }
  });
});
