import { settled } from '@/core/testing/until';
import { clock } from '@/platform/clock';
import { type ErrorRecord, logger, setErrorRecorder, setLogLevel, setLogOutput } from './logger';

describe('error records', () => {
  let stored: ErrorRecord[];
  let now = 0;

  beforeEach(() => {
    stored = [];
    // Each test begins long after the last one's records.
    now += 86_400_000;
    jest.spyOn(clock, 'monotonic').mockImplementation(() => now);
    setErrorRecorder(async (record) => stored.push(record));
  });
  afterEach(() => {
    setErrorRecorder(null);
    jest.restoreAllMocks();
  });

  it('keep the message, the cut error and the facts of an unexpected error', () => {
    const error = Object.assign(new Error('m'.repeat(1500)), { stack: 's'.repeat(2500) });
    logger('CardService').error('Card lost', { cardId: 'c1' }, error);
    const message = `${'m'.repeat(1000)}…[+500 chars]`;
    expect(stored).toMatchObject([
      {
        object: 'system',
        action: 'error.high',
        data: {
          message: 'CardService: Card lost',
          error: { name: 'Error', message, stack: `${'s'.repeat(2000)}…[+500 chars]` },
          diagnostics: { cardId: 'c1', errorName: 'Error', errorMessage: message },
          priority: 'high',
          topic: 'error',
          service: 'CardService',
        },
      },
    ]);
  });

  it.each<[string, () => void, number]>([
    ['a warning', () => logger('A').warn('x', {}, new Error('y')), 0],
    [
      'an expected failure by its context',
      () => logger('A').error('x', { code: 'network_offline' }, new Error('y')),
      0,
    ],
    [
      'an expected failure by its error',
      () => logger('A').error('x', Object.assign(new Error(), { code: 'cancelled' })),
      1,
    ],
    ['a cancelled payment', () => logger('A').error('x', Object.assign(new Error(), { code: 'payment_canceled' })), 0],
    ['a muted component', () => logger('CardRepositoryService').error('x'), 0],
    ['an error in place of the context', () => logger('A').error('in place', new Error('y')), 1],
  ])('%s', (_case, call, count) => {
    call();
    expect(stored).toHaveLength(count);
  });

  it('are written once in five minutes for the same error, also in a burst', () => {
    const log = logger('Burst');
    for (let i = 0; i < 3; i++) log.error(`${'same'.repeat(20)}${i}`, {}, new Error(`${'e'.repeat(40)}${i}`));
    expect(stored).toHaveLength(1);
    log.error('another');
    now += 299_999;
    log.error('another');
    expect(stored).toHaveLength(2);
    now += 1;
    log.error('another');
    expect(stored).toHaveLength(3);
  });

  it('are tried again when the write failed or nobody was signed in', async () => {
    const log = logger('Retry');
    setErrorRecorder(() => Promise.reject(new Error('database closed')));
    log.error('lost');
    await settled();
    setErrorRecorder(null);
    log.error('lost');
    setErrorRecorder(async (record) => stored.push(record));
    log.error('lost');
    expect(stored).toHaveLength(1);
  });

  it('forget the oldest of 500 remembered errors first', () => {
    const log = logger('Many');
    for (let i = 0; i <= 500; i++) log.error(`error ${i}`);
    log.error('error 1');
    expect(stored).toHaveLength(501);
    log.error('error 0');
    expect(stored).toHaveLength(502);
  });
});

it('prints from the threshold upwards, and only while an output is set', () => {
  const printed: unknown[] = [];
  setLogOutput((level, service, message) => printed.push([level, service, message]));
  logger('A').info('quiet');
  logger('A').warn('loud');
  setLogLevel('debug');
  logger('A').debug('now too');
  setLogLevel('warn');
  setLogOutput(null);
  logger('A').warn('gone');
  expect(printed).toEqual([
    ['warn', 'A', 'loud'],
    ['debug', 'A', 'now too'],
  ]);
});
