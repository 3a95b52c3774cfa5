/**
 * Everything that decides whether a change may land, in the order in which it tells most
 * for the least time. `npm test -- types journeys` runs single steps.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { ensureChromium } from './chromium';
import { checkFirstScreen, checkPhoneScript, IPHONE_SCRIPT_COMMAND } from './firstScreen';
import { checkRelease, RELEASED_DOOR_COMMAND } from './release';
import { BUNDLES, endChildrenWithUs, ROOT, start, TEST_BUILD, TEST_SEED_COMMAND } from './run';

const RESULTS = join(ROOT, 'test-results');
const HALF_THE_CORES = String(Math.max(1, Math.floor(availableParallelism() / 2)));

interface Step {
  name: string;
  title: string;
  command: readonly [string, ...string[]];
  env?: () => Record<string, string>;
  /** Jest's report of this step; without one the step counts as a single test. */
  report?: string;
  /** Looks at what the command made. Answers a remark on it, or fails. */
  check?: () => string;
}

interface Count {
  passed: number;
  failed: number;
  /** Tests that passed only when they were tried again. */
  stumbled?: readonly string[];
}

interface Report {
  numFailedTests: number;
  numPassedTests: number;
  numRuntimeErrorTestSuites: number;
  testResults: readonly { assertionResults: readonly { status: string; title: string; invocations?: number }[] }[];
}

const jest = (name: string, ...args: string[]): Pick<Step, 'command' | 'report'> => {
  const report = join(RESULTS, `${name}.json`);
  return { report, command: ['jest', '--ci', ...args, '--json', '--outputFile', report] };
};

/** The steps of one stage run side by side; a stage starts when the one before has ended. */
const STAGES: readonly (readonly Step[])[] = [
  [
    { name: 'types', title: 'Types', command: ['tsc', '--noEmit'] },
    { name: 'types', title: 'Types on iPhones', command: ['tsc', '--noEmit', '-p', 'tsconfig.ios.json'] },
    { name: 'lint', title: 'Format and lint', command: ['biome', 'ci', '--colors=off'] },
    {
      name: 'layers',
      title: 'Layers and cycles',
      command: ['depcruise', 'index.ts', 'src', '--config', '.dependency-cruiser.cjs'],
    },
  ],
  [
    { name: 'units', title: 'Unit and component tests', ...jest('units', '--maxWorkers', HALF_THE_CORES) },
    {
      name: 'bundles',
      title: 'Bundles for the browser and Android',
      command: [
        'expo',
        'export',
        '-p',
        'web',
        '-p',
        'android',
        '--output-dir',
        BUNDLES,
        '--max-workers',
        HALF_THE_CORES,
      ],
      env: () => TEST_BUILD,
      check: checkFirstScreen,
    },
    {
      name: 'bundles',
      title: 'Bundle for iPhones',
      command: IPHONE_SCRIPT_COMMAND,
      env: () => TEST_BUILD,
      check: checkPhoneScript,
    },
  ],
  [
    // The bundles' own folder is made anew with them.
    { name: 'seed', title: 'Database seed', command: TEST_SEED_COMMAND, env: () => TEST_BUILD },
    {
      name: 'release',
      title: 'No dashboard in a released app',
      command: RELEASED_DOOR_COMMAND,
      env: () => ({ EXPO_PUBLIC_ENV: 'prod' }),
      check: checkRelease,
    },
  ],
  [
    {
      name: 'journeys',
      title: 'Journeys in the browser',
      // Nothing runs beside them.
      ...jest('journeys', '--config', 'e2e/jest.config.js', '--maxWorkers', '100%'),
      env: () => ({ ORVIK_CHROMIUM: ensureChromium() }),
    },
  ],
];

function countOf(step: Step, succeeded: boolean): Count {
  const single = succeeded ? { passed: 1, failed: 0 } : { passed: 0, failed: 1 };
  if (!step.report) return single;
  try {
    const report: Report = JSON.parse(readFileSync(step.report, 'utf8'));
    const failed = report.numFailedTests + report.numRuntimeErrorTestSuites;
    const stumbled = report.testResults
      .flatMap((file) => file.assertionResults)
      .filter(({ status, invocations = 1 }) => status === 'passed' && invocations > 1)
      .map(({ title }) => title);
    return { passed: report.numPassedTests, failed: succeeded ? failed : Math.max(1, failed), stumbled };
  } catch {
    return { passed: 0, failed: 1 };
  }
}

async function run(step: Step): Promise<Count> {
  const startedAt = performance.now();
  let output = '';
  let remark = '';
  let succeeded = false;
  try {
    const program = start({
      command: step.command,
      env: step.env?.(),
      onOutput: (text) => {
        output += text;
      },
    });
    const isDone = (await program.ended) === 0;
    if (isDone && step.check) remark = `, ${step.check()}`;
    succeeded = isDone;
  } catch (cause) {
    output += cause instanceof Error ? cause.message : String(cause);
  }
  const count = countOf(step, succeeded);
  const seconds = ((performance.now() - startedAt) / 1000).toFixed(1);
  const tests = step.report ? `, ${count.passed} passed, ${count.failed} failed` : '';
  console.log(`${succeeded ? '✓' : '✗'} ${step.title} (${seconds} s${tests}${remark})`);
  for (const title of count.stumbled ?? []) console.log(`  passed only at the second try: ${title}`);
  // Of hundreds of test files only the failed ones matter.
  if (!succeeded) console.log(`\n${output.replace(/^PASS .*\n/gm, '').trim()}\n`);
  return count;
}

async function main(): Promise<void> {
  endChildrenWithUs();
  const wanted = process.argv.slice(2);
  const names = STAGES.flat().map((step) => step.name);
  const unknown = wanted.find((name) => !names.includes(name));
  if (unknown) throw new Error(`No step "${unknown}"; there are: ${names.join(', ')}`);

  mkdirSync(RESULTS, { recursive: true });
  for (const file of readdirSync(RESULTS)) if (/\.(json|png)$/.test(file)) rmSync(join(RESULTS, file));
  const total = { passed: 0, failed: 0 };
  for (const stage of STAGES) {
    const steps = stage.filter((step) => !wanted.length || wanted.includes(step.name));
    if (!steps.length) continue;
    console.log(`\n— ${steps.map((step) => step.title).join(' · ')}`);
    for (const count of await Promise.all(steps.map(run))) {
      total.passed += count.passed;
      total.failed += count.failed;
    }
  }
  console.log(`\n${total.passed} passed, ${total.failed} failed`);
  process.exitCode = total.failed ? 1 : 0;
}

main().catch((cause: Error) => {
  console.error(cause.message);
  process.exitCode = 1;
});
