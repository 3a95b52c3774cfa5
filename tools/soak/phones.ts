/** The phones' processes, as the soak holds them. */
import { type ChildProcess, fork } from 'node:child_process';
import { mkdirSync, rmSync } from 'node:fs';
import type { PersonKey } from '../backend/world/people';
import type { Answer, Order } from './orders';

/** Waits pass ten times as fast there. What takes longer hangs. */
const LONGEST_MS = 90_000;

type Waiting = (answer: Answer) => void;

export class Phone {
  isBusy = false;
  /** Changes with each sign-out, which takes the phone's memory of what was unsure. */
  session = 0;
  private process: ChildProcess | null = null;
  private readonly waiting = new Map<number, Waiting>();
  private orders = 0;

  constructor(
    readonly name: string,
    public person: PersonKey,
    private readonly script: string,
    private readonly folder: string,
    private readonly host: string,
  ) {
    rmSync(folder, { recursive: true, force: true });
    mkdirSync(folder, { recursive: true });
  }

  async switchOn(): Promise<void> {
    // Who is killed during a restart is switched on twice, and the first would run for ever.
    await this.kill();
    const env = {
      ...process.env,
      ORVIK_DATA_DIR: this.folder,
      EXPO_PUBLIC_API_HOST: this.host,
      EXPO_PUBLIC_INSTALLATION_KEY: 'soak',
      EXPO_PUBLIC_OWN_CODE_KEY: 'local',
      EXPO_PUBLIC_ENV: 'test',
    };
    const running = fork(this.script, { env, execArgv: [], stdio: ['ignore', 'ignore', 'inherit', 'ipc'] });
    this.process = running;
    running.on('message', (answer: Answer) => this.hear(answer));
    running.on('exit', () => {
      if (this.process === running) this.process = null;
      for (const id of this.waiting.keys()) this.hear({ id, told: 'unsure', reason: 'the app was gone' });
    });
    await this.wait(0);
  }

  /** In the middle of whatever it does. */
  async kill(): Promise<void> {
    const running = this.process;
    if (!running) return;
    const gone = new Promise((resolve) => running.once('exit', resolve));
    running.kill('SIGKILL');
    await gone;
  }

  async tell(deed: string, data: object = {}): Promise<Answer> {
    this.orders += 1;
    const order: Order = { ...data, id: this.orders, deed };
    const answer = this.wait(order.id);
    this.process?.send(order);
    return answer;
  }

  private hear(answer: Answer): void {
    this.waiting.get(answer.id)?.(answer);
    this.waiting.delete(answer.id);
  }

  private wait(id: number): Promise<Answer> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.hear({ id, told: 'unsure', reason: 'HANGS' }), LONGEST_MS);
      this.waiting.set(id, (answer) => {
        clearTimeout(timer);
        resolve(answer);
      });
      if (!this.process) this.hear({ id, told: 'unsure', reason: 'the app is off' });
    });
  }
}
