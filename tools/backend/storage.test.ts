import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startBackend } from './server';

it('keeps what people changed when the world has moved on at the next start', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'backend-'));
  const file = join(folder, 'records.json');
  const world = (day: string) => [
    { owner: 'mia', row: { id: 'card', _model: 'card', state: 'pending', when: { issued: day }, endTime: day } },
  ];
  const first = await startBackend({ file, world: world('monday') });
  first.records.put(
    { id: 'card', _model: 'card', state: 'active', when: { issued: 'monday', registered: 'x' } },
    'mia',
  );
  await first.close();
  const second = await startBackend({ file, world: world('tuesday') });
  expect(second.records.find('card', 'card')?.row).toMatchObject({
    state: 'active',
    when: { registered: 'x' },
    endTime: 'tuesday',
  });
  await second.close();
  rmSync(folder, { recursive: true });
});
