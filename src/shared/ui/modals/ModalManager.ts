/**
 * Shows and hides modals and bottom sheets for any code, services and screens alike.
 *
 * It draws nothing: each request goes to the innermost mounted provider. While none is mounted
 * (at the start, and between the two modes), requests to show something wait for the next one.
 */
import { logger } from '@/core/log/logger';
import { requireComponent } from './modalStack';
import type { BottomSheetConfig, ModalConfig, ModalContext } from './types';

type ContextGetter = () => ModalContext | null;

interface Waiting {
  readonly show: (context: ModalContext) => void;
  readonly onClose?: () => void;
}

/** Stands for a modal that waits for a provider: its caller may not be kept waiting, too. */
const WAITING_MODAL = 'fallback_modal';

const log = logger('ModalManager');

class ModalManagerClass {
  private contextGetters: readonly ContextGetter[] = [];
  private waitingModals: readonly Waiting[] = [];
  private waitingSheets: readonly Waiting[] = [];
  private readonly watchers = new Set<() => void>();

  get contextRef(): ModalContext | null {
    return this.contextGetters.at(-1)?.() ?? null;
  }

  /** A provider has mounted: it gets what waited, modals before sheets. */
  pushContext(getter: ContextGetter): void {
    this.contextGetters = [...this.contextGetters, getter];
    const context = this.contextRef;
    if (!context) return;
    for (const { show } of this.takeWaiting()) show(context);
  }

  /** The person for whom it was meant has left: what still waits counts as closed. */
  dropWaiting(): void {
    for (const { onClose } of this.takeWaiting()) onClose?.();
  }

  private takeWaiting(): readonly Waiting[] {
    const waiting = [...this.waitingModals, ...this.waitingSheets];
    this.waitingModals = [];
    this.waitingSheets = [];
    return waiting;
  }

  popContext(getter: ContextGetter): void {
    this.contextGetters = this.contextGetters.filter((other) => other !== getter);
  }

  /** Calls `tell` whenever something comes over the screens. Returns the function that ends it. */
  onCover(tell: () => void): () => void {
    this.watchers.add(tell);
    return () => void this.watchers.delete(tell);
  }

  private announce(): void {
    for (const tell of this.watchers) tell();
  }

  /** Resolves with the modal's id. */
  async showModal<Props extends object>(config: ModalConfig<Props>): Promise<string> {
    requireComponent(config, 'Modal');
    this.announce();
    const context = this.contextRef;
    if (context) return context.showModal(config);
    log.warn(
      'showModal called but no ModalProvider found. Wrap your app with ModalProvider to enable app-level modals.',
    );
    const { onClose } = config;
    this.waitingModals = [...this.waitingModals, { show: (next) => next.showModal(config), onClose }];
    return WAITING_MODAL;
  }

  /** Resolves with the sheet's id as soon as a provider shows it. */
  showBottomSheet<Props extends object>(config: BottomSheetConfig<Props>): Promise<string> {
    this.announce();
    return new Promise((resolve, reject) => {
      const show = (context: ModalContext) => {
        try {
          resolve(context.showBottomSheet(config));
        } catch (cause) {
          reject(cause);
        }
      };
      const context = this.contextRef;
      if (context) return show(context);
      log.warn('showBottomSheet called but no ModalProvider found. Queuing for when provider mounts.');
      this.waitingSheets = [...this.waitingSheets, { show, onClose: config.onClose }];
    });
  }

  hideModal(id: string): void {
    this.ask('hideModal')?.hideModal(id);
  }

  hideAllModals(): void {
    this.ask('hideAllModals')?.hideAllModals();
  }

  hideModalAndThen(id: string, then: () => void): void {
    const context = this.ask('hideModalAndThen');
    if (context) context.hideModalAndThen(id, then);
    else then();
  }

  hideBottomSheet(id: string): void {
    this.ask('hideBottomSheet')?.hideBottomSheet(id);
  }

  hideAllBottomSheets(): void {
    this.ask('hideAllBottomSheets')?.hideAllBottomSheets();
  }

  setBottomSheetHidden(id: string, hidden: boolean): void {
    this.ask('setBottomSheetHidden')?.setBottomSheetHidden(id, hidden);
  }

  setBottomSheetVisibility(id: string, visibility: number): void {
    this.ask('setBottomSheetVisibility')?.setBottomSheetVisibility(id, visibility);
  }

  isAvailable(): boolean {
    return this.contextRef !== null;
  }

  /** Whether anything lies over the screens, whoever shows it. */
  isCovering(): boolean {
    return this.contextGetters.some((getter) => {
      const context = getter();
      return context !== null && context.modals.length + context.bottomSheets.length > 0;
    });
  }

  getModalCount(): number {
    return this.contextRef?.modals.length ?? 0;
  }

  private ask(operation: string): ModalContext | null {
    const context = this.contextRef;
    if (!context) log.warn(`${operation} called but no ModalProvider found.`);
    return context;
  }
}

export const ModalManager = new ModalManagerClass();
