/**
 * Whatever happens in whatever order: nothing comes up over anything else, nothing twice, and nothing gets lost.
 * Run one order again with `SOAK_SEED=<number>`.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { DND_ALL, lock, release, selectLocks } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { appState } from '@/platform/appState';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { ModalStack } from '@/shared/ui/modals/modalStack';
import type { KeptModal } from '@/shared/ui/modals/types';
import { EngagementHost } from './engagementHost';
import { EngageService } from './engageService';
import type { PopUp } from './popup/popUp';
import { keepLooking } from './schedule';
import type { Engage } from './service/engagement';
import type { EngagementSource } from './service/sources';

const ORDERS = 1000;
const STEPS = 14;
const SEED = Number(process.env.SOAK_SEED) || (Date.now() % 1_000_000) + 1;
const SECOND = 1000;

/** The same numbers for the same seed. */
function numbersFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
}

interface Item {
  readonly id: string;
  readonly source: EngagementSource['name'];
  isTold: boolean;
  answers: number;
  shown: number;
}

const Foreign = () => null;

class Order {
  readonly items: Item[] = [];
  readonly faults: string[] = [];
  readonly log: string[] = [];
  private readonly stack = new ModalStack(3);
  private readonly context = () => this.stack;
  private mode: { readonly service: EngageService; readonly host: EngagementHost; readonly end: () => void };
  private known: readonly string[] = [];
  private sent: readonly string[] = [];
  private holds = 0;
  private foreign: string | undefined;

  constructor(private readonly random: () => number) {
    ModalManager.pushContext(this.context);
    this.stack.subscribe(() => this.look());
    this.mode = this.signIn();
  }

  private readonly pick = <Value,>(values: readonly Value[]): Value | undefined =>
    values[Math.floor(this.random() * values.length)];

  private tell = async (ids: readonly string[]): Promise<void> => {
    for (const item of this.items) if (ids.includes(item.id)) item.isTold = true;
  };

  /** A server takes its time, but knows it at the next sign-in. */
  private tellLate = async (ids: readonly string[]): Promise<void> => {
    this.sent = [...this.sent, ...ids];
    await new Promise((resolve) => setTimeout(resolve, this.random() * 20 * SECOND));
    await this.tell(ids);
  };

  private signIn() {
    const services = {
      eventEmitter: globalEventEmitter,
      personService: { getPersonId: () => 'p' },
      permissionRepository: { checkPermission: async () => ({ status: 'allowed' }) },
      cardService: { markNotified: this.tellLate, acceptCard: async () => ({ outcome: 'accepted' }) },
      offerService: { markOffersAsNotified: this.tell, markOfferAsViewed: async () => undefined },
      rewardService: { notifyStamps: (id: string) => this.tell([id]) },
      actionRepository: { markActionCompleted: (id: string) => this.tell([id]) },
    } as unknown as PartyServices;
    setPartyServices(services);
    const service = new EngageService(services, (['card', 'reward', 'offer', 'action'] as const).map(this.sourceOf));
    const host = new EngagementHost(service);
    const stop = keepLooking(service);
    globalEventEmitter.emit(Events.PARTY_CARD_RESTORATION_COMPLETED, { personId: 'p' });
    const end = (): void => {
      stop();
      service.dispose();
      host.dispose();
    };
    return { service, host, end };
  }

  private readonly sourceOf = (name: EngagementSource['name']): EngagementSource => ({
    name,
    find: async (_card, passOver) => {
      await new Promise((resolve) => setTimeout(resolve, this.random() * 100));
      const item = this.items.find(({ id, source, isTold }) => source === name && !isTold && !passOver.includes(id));
      if (!item) return undefined;
      const engage: Engage = {
        engageId: item.id,
        object: name === 'action' ? 'engage' : name,
        action: 'zarbo',
        cardId: 'c',
        isStored: name === 'action',
        data: { ids: [item.id], notifyIds: ['s'], title: item.id },
      };
      return engage;
    },
  });

  private get popUps(): readonly KeptModal[] {
    return this.stack.modals.filter(({ component }) => component !== (Foreign as unknown));
  }

  private static idOf = ({ props }: KeptModal): string => (props as unknown as { popUp: PopUp }).popUp.contentId ?? '';

  /** At every change of what lies over the screens. */
  private look(): void {
    const open = this.popUps;
    for (const modal of open) {
      if (this.known.includes(modal.id)) continue;
      const id = Order.idOf(modal);
      const item = this.items.find((one) => one.id === id);
      this.log.push(`shows ${id}`);
      if (item) item.shown += 1;
      if (this.stack.modals.length > 1) this.faults.push(`${id} came over something`);
      if (selectLocks(store.getState()).length > 0) this.faults.push(`${id} came while the person was busy`);
      if (appState.current === 'background') this.faults.push(`${id} came while nobody looked`);
      if (item && item.answers > 0) this.faults.push(`${id} came again after its answer`);
    }
    this.known = open.map(({ id }) => id);
  }

  /** As the pop-up itself does. */
  private async answer(): Promise<void> {
    const [modal] = this.popUps;
    if (!modal) return;
    const { popUp, onAnswer } = modal.props as unknown as { popUp: PopUp; onAnswer: () => void };
    const item = this.items.find(({ id }) => id === popUp.contentId);
    if (item) item.answers += 1;
    onAnswer();
    this.stack.hideModal(modal.id);
    await this.pick(popUp.buttons)?.onPress();
  }

  private readonly happenings: Readonly<Record<string, () => unknown>> = {
    arrival: () => {
      const source = this.pick(['card', 'reward', 'offer', 'action'] as const) ?? 'offer';
      const id = `${source}${this.items.length}`;
      this.items.push({ id, source, isTold: false, answers: 0, shown: 0 });
      globalEventEmitter.emit(Events.SYNC_MODEL_COMPLETED, { models: ['Offer'], success: true });
    },
    hold: () => {
      this.holds += 1;
      store.dispatch(lock(DND_ALL));
    },
    release: () => {
      if (this.holds === 0) return;
      this.holds -= 1;
      store.dispatch(release(DND_ALL));
    },
    dialog: () => {
      // What the person opens themselves may lie over a pop-up; nothing may come over it.
      this.foreign ??= this.popUps.length === 0 ? this.stack.showModal({ component: Foreign }) : undefined;
    },
    dialogGone: () => {
      if (this.foreign) this.stack.hideModal(this.foreign);
      this.foreign = undefined;
    },
    answer: () => this.answer(),
    link: () => this.mode.host.withdraw(),
    away: () => standIns.sendToBackground(),
    back: () => standIns.bringToForeground(),
    signOut: () => {
      this.mode.end();
      this.stack.hideAllModals();
      void this.tell(this.sent);
      this.foreign = undefined;
      this.mode = this.signIn();
    },
  };

  async play(): Promise<void> {
    const names = Object.keys(this.happenings);
    for (let step = 0; step < STEPS; step += 1) {
      const name = this.random() < 0.3 ? 'arrival' : (this.pick(names) ?? 'answer');
      this.log.push(name);
      await this.happenings[name]?.();
      await jest.advanceTimersByTimeAsync(this.random() * (this.random() < 0.5 ? 200 : 5 * SECOND));
    }
  }

  /** The person has nothing else to do any more. */
  async comeToRest(): Promise<void> {
    while (this.holds > 0) this.happenings.release?.();
    this.happenings.dialogGone?.();
    standIns.bringToForeground();
    for (let round = 0; round < 60 && this.items.some(({ isTold }) => !isTold); round += 1) {
      await jest.advanceTimersByTimeAsync(15 * SECOND);
      await this.answer();
    }
    for (const { id, answers, shown } of this.items) {
      if (shown === 0) this.faults.push(`${id} was lost`);
      if (answers > 1) this.faults.push(`${id} was answered ${answers} times`);
    }
  }

  end(): void {
    this.mode.end();
    this.stack.hideAllModals();
    ModalManager.popContext(this.context);
  }
}

// Nothing is found only because somebody looks every few minutes.
beforeEach(() => jest.useFakeTimers({ doNotFake: ['setInterval', 'clearInterval'] }));
afterEach(() => {
  jest.useRealTimers();
  standIns.reset();
  clearPartyServices();
});

it(`shows everything once, alone and at a good moment, in ${ORDERS} orders from seed ${SEED}`, async () => {
  for (let number = 0; number < (process.env.SOAK_SEED ? 1 : ORDERS); number += 1) {
    const order = new Order(numbersFrom(SEED + number));
    await order.play();
    await order.comeToRest();
    order.end();
    await jest.advanceTimersByTimeAsync(30 * SECOND);
    expect({ seed: SEED + number, faults: order.faults, log: order.faults.length > 0 ? order.log : [] }).toEqual({
      seed: SEED + number,
      faults: [],
      log: [],
    });
  }
}, 120_000);
