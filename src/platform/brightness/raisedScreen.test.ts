import { RaisedScreen } from './raisedScreen';

type Phase = 'active' | 'background';

/** A phone whose memory survives its app. */
function makePhone() {
  const phone = { level: 0.3, before: undefined as number | undefined, tell(_: Phase) {} };
  const start = () =>
    new RaisedScreen(
      {
        read: async () => phone.level,
        write: async (level) => {
          phone.level = level;
        },
      },
      {
        get: () => phone.before,
        set: (level) => {
          phone.before = level;
        },
        forget: () => {
          phone.before = undefined;
        },
      },
      {
        watch: (listener) => {
          phone.tell = listener;
          return () => {
            phone.tell = () => undefined;
          };
        },
      },
    );
  return { phone, start };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

it('rises and goes back by degrees', async () => {
  const { phone, start } = makePhone();
  const screen = start();
  screen.raise(1, 150);
  await pass(60);
  expect(phone.level).toBeGreaterThan(0.3);
  expect(phone.level).toBeLessThan(1);
  await pass(150);
  expect(phone.level).toBe(1);
  screen.restore(600);
  await pass(300);
  expect(phone.level).toBeGreaterThan(0.3);
  await pass(400);
  expect(phone.level).toBeCloseTo(0.3);
});

it('finds back to the first level when it is raised, called off and raised again on the way', async () => {
  const { phone, start } = makePhone();
  const screen = start();
  screen.raise(1, 150);
  await pass(90);
  screen.restore(600);
  await pass(60);
  screen.raise(1, 150);
  await pass(200);
  expect(phone.level).toBe(1);
  screen.restore(0);
  await pass(0);
  expect(phone.level).toBeCloseTo(0.3);
});

it('leaves nothing raised behind when it is called off at once', async () => {
  const { phone, start } = makePhone();
  const screen = start();
  screen.raise(1, 0);
  screen.restore(0);
  await pass(100);
  expect(phone).toMatchObject({ level: 0.3, before: undefined });
});

it('gives the phone its own brightness while the app is away', async () => {
  const { phone, start } = makePhone();
  const screen = start();
  screen.raise(1, 0);
  await pass(0);
  phone.tell('background');
  await pass(0);
  expect(phone.level).toBe(0.3);
  phone.tell('active');
  await pass(0);
  expect(phone.level).toBe(1);
});

it('goes back at the next start when the app was killed', async () => {
  const { phone, start } = makePhone();
  start().raise(1, 0);
  await pass(0);
  start().restore(0);
  await pass(0);
  expect(phone).toMatchObject({ level: 0.3, before: undefined });
});
