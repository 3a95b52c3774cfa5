import { until } from '@/core/testing/until';
import { Lifetime } from '../../services/lifetime';
import type { Area } from './area';
import { beginAreas } from './begin';

const mockAreas: Array<readonly [string, Area]> = [];
jest.mock('./list', () => ({ areas: mockAreas }));

const done: string[] = [];
const bring = (name: string, settled: NonNullable<Area['begin']>['settled']) =>
  mockAreas.push([name, { begin: { settled } }]);
const begin = (lifetime: Lifetime) => beginAreas('settled', { lifetime, isReinstall: false }, {} as never);

beforeEach(() => {
  mockAreas.splice(0);
  done.splice(0);
});

it('begins every area whatever becomes of the others, and waits for their ends', async () => {
  bring('broken', () => {
    throw new Error('broken');
  });
  bring('slow to end', () => async () => {
    await until(() => done.includes('quick ended'));
    done.push('slow ended');
  });
  bring('quick', () => () => done.push('quick ended'));
  const lifetime = new Lifetime();
  await begin(lifetime);
  await lifetime.end();
  expect(done).toEqual(['quick ended', 'slow ended']);
});

it('ends at once what has begun only after the end, and begins nothing more', async () => {
  let finish = (): void => undefined;
  const held = new Promise<void>((resolve) => {
    finish = resolve;
  });
  bring('late', async (_services, { signal }) => {
    await held;
    done.push(`begun, ${signal.aborted}`);
    return () => done.push('ended');
  });
  const lifetime = new Lifetime();
  const beginning = begin(lifetime);
  await lifetime.end();
  finish();
  await beginning;
  await begin(lifetime);
  expect(done).toEqual(['begun, true', 'ended']);
});
