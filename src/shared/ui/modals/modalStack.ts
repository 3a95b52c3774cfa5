/**
 * The open modals and sheets of one provider, lowest first: they share one order, so that
 * whatever opened last lies on top.
 *
 * It lives outside React's state because callers hide and replace modals in the same piece of
 * work that showed them, before anything was drawn. Whoever asked for a modal waits for its
 * `onClose`: every way out of the stack tells it.
 */
import { Keyboard } from 'react-native';
import { logger } from '@/core/log/logger';
import { generateId } from '@/core/util/ids';
import { clock } from '@/platform/clock';
import { HAS_OWN_WINDOWS } from '@/platform/ownWindows';
import { DURATION_STANDARD } from '@/shared/ui/theme/motion';
import type {
  BottomSheetConfig,
  KeptContent,
  KeptModal,
  KeptSheet,
  ModalConfig,
  ModalContext,
  ModalPosition,
  Origin,
  SheetOptions,
} from './types';

export interface ModalEntry {
  readonly type: 'modal';
  readonly config: KeptModal;
  /** False while the modal plays its exit. */
  readonly visible: boolean;
}
interface SheetEntry {
  readonly type: 'sheet';
  readonly config: KeptSheet;
  readonly closing: boolean;
  readonly hidden: boolean;
  readonly visibility: number;
}
export type StackEntry = ModalEntry | SheetEntry;

/** The exit takes this long to be seen as over. */
const EXIT_MARGIN = 50;
/**
 * So much may others put over the screen in a row, each less than so long after the last; then there is a pause. A brand's
 * quiz has fewer questions.
 */
const MOST_IN_ROW = 10;
const IN_ROW_MS = 700;
const PAUSE_MS = 3000;
const SLIDES_OUT: ReadonlySet<ModalPosition> = new Set(['bottom', 'top', 'full']);

const log = logger('[ModalProvider]');

const isModal = (entry: StackEntry): entry is ModalEntry => entry.type === 'modal';
export const hasOwnWindow = ({ coverScreen }: Pick<KeptModal, 'coverScreen'>): boolean =>
  coverScreen === true && HAS_OWN_WINDOWS;
const isSheet = (entry: StackEntry): entry is SheetEntry => entry.type === 'sheet';

const isForOthers = (request: Origin): boolean => Boolean(request.speaker || request.isForOthers);

/** One after the other once the caller's work is done; a failing one keeps none back. */
function callLater(callbacks: ReadonlyArray<(() => void) | undefined>): void {
  for (const callback of callbacks) if (callback) queueMicrotask(callback);
}

function once(callback: (() => void) | undefined): (() => void) | undefined {
  let isTold = false;
  return (
    callback &&
    (() => {
      if (isTold) return;
      isTold = true;
      callback();
    })
  );
}

/** Answers as if the person had closed it at once. */
function refuse({ props, onClose, onAfterClose }: Pick<KeptModal, 'props' | 'onClose' | 'onAfterClose'>): string {
  callLater([props?.onClose, onClose, onAfterClose]);
  return 'refused';
}

/** Refuses what would fail only when it is drawn. */
export function requireComponent({ component }: { readonly component?: unknown }, kind: string): void {
  if (!component) throw new Error(`${kind} must have a component specified`);
}

export class ModalStack implements ModalContext {
  private entries: readonly StackEntry[] = [];
  private inRow = 0;
  private othersLeft = Number.NEGATIVE_INFINITY;
  private readonly listeners = new Set<() => void>();

  constructor(private readonly maxModals: number) {}

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  readonly getEntries = (): readonly StackEntry[] => this.entries;

  get modals(): readonly KeptModal[] {
    return this.entries.filter(isModal).map(({ config }) => config);
  }

  get bottomSheets(): readonly KeptSheet[] {
    return this.entries.filter(isSheet).map(({ config }) => config);
  }

  readonly showModal = <Props extends object>(request: ModalConfig<Props>): string => {
    requireComponent(request, 'Modal');
    if (!this.hasTurn(request)) return refuse(request);
    Keyboard.dismiss();
    const { position = 'center', animationType = 'fade', backdropDismiss = true } = request;
    const slidesOut = animationType === 'slide' && SLIDES_OUT.has(position);
    const { animationOutDuration = slidesOut ? DURATION_STANDARD : 0 } = request;
    const id = `modal_${generateId()}`;
    const config = { ...this.toldOnce(request), id, position, animationType, backdropDismiss, animationOutDuration };

    const open: StackEntry[] = [...this.entries, { type: 'modal', config, visible: true }];
    const evicted = open
      .filter(isModal)
      .filter((entry) => !entry.config.isLasting)
      .slice(0, -this.maxModals);
    this.take(evicted, open);
    return id;
  };

  readonly hideModal = (id: string): void => {
    const entry = this.find(id, isModal);
    if (!entry) {
      log.warn(`hideModal: modal not found id=${id}`);
      return;
    }
    if (entry.config.animationOutDuration === 0) {
      this.take([entry]);
      return;
    }
    this.change(entry, { ...entry, visible: false });
    callLater([entry.config.onClose]);
  };

  readonly hideAllModals = (): void => this.take(this.entries.filter(isModal));

  readonly hideModalAndThen = (id: string, then: () => void): void => {
    const duration = this.find(id, isModal)?.config.animationOutDuration;
    if (duration !== undefined) this.hideModal(id);
    if (duration) setTimeout(then, duration + EXIT_MARGIN);
    else then();
  };

  /** The modal's surface has played its exit. */
  readonly finishModal = (id: string): void => {
    const entry = this.find(id, isModal);
    if (!entry) return;
    this.remove([entry]);
    entry.config.onAfterClose?.();
  };

  readonly showBottomSheet = <Props extends object>(request: BottomSheetConfig<Props>): string => {
    requireComponent(request, 'Bottom sheet');
    if (!this.hasTurn(request)) return refuse(request);
    Keyboard.dismiss();
    const id = `bottomsheet_${generateId()}`;
    const { dedupeKey } = request;
    const isSame = ({ config, closing }: SheetEntry) => !closing && config.dedupeKey === dedupeKey;
    const open = dedupeKey ? this.entries.filter(isSheet).find(isSame) : undefined;
    if (open) {
      this.joinSheet(open, request);
    } else {
      const config = { ...this.toldOnce(request), id };
      this.set([...this.entries, { type: 'sheet', config, closing: false, hidden: false, visibility: 1 }]);
    }
    return id;
  };

  readonly hideBottomSheet = (id: string): void => {
    const entry = this.find(id, isSheet);
    if (entry) this.change(entry, { ...entry, closing: true });
    else log.warn(`hideBottomSheet: sheet not found id=${id}`);
  };

  readonly hideAllBottomSheets = (): void => this.take(this.entries.filter(isSheet));

  readonly setBottomSheetHidden = (id: string, hidden: boolean): void => {
    const entry = this.find(id, isSheet);
    if (entry && entry.hidden !== hidden) this.change(entry, { ...entry, hidden });
  };

  readonly setBottomSheetVisibility = (id: string, visibility: number): void => {
    const entry = this.find(id, isSheet);
    const next = Math.min(1, Math.max(0, visibility));
    if (entry && entry.visibility !== next) this.change(entry, { ...entry, visibility: next });
  };

  /** The sheet has closed and told so itself. */
  readonly finishSheet = (id: string): void => {
    const entry = this.find(id, isSheet);
    if (entry) this.remove([entry]);
  };

  /** The way back belongs to whatever lies on top; a modal that is leaving no longer does. */
  readonly goBack = (): boolean => {
    const top = this.entries.filter((entry) => isSheet(entry) || entry.visible).at(-1);
    if (!top) return false;
    const { disableBack } = top.config;
    if (typeof disableBack === 'function' ? disableBack() : disableBack) return true;
    if (isSheet(top)) this.leaveSheet(top);
    // The system's window hears of the press itself.
    else if (!hasOwnWindow(top.config)) this.leave(top);
    return true;
  };

  /** Whether a sheet or a dialog lies over whatever fills the screen; one that is leaving no longer does. */
  readonly isCovered = (): boolean => {
    const top = this.entries.filter((entry) => (isSheet(entry) ? !entry.closing : entry.visible)).at(-1);
    return top !== undefined && (isSheet(top) || top.config.position !== 'full');
  };

  private leave({ config }: ModalEntry): void {
    if (config.onBack) config.onBack();
    else this.hideModal(config.id);
  }

  private leaveSheet({ config, closing }: SheetEntry): void {
    if (closing) return;
    config.onBack?.();
    this.hideBottomSheet(config.id);
  }

  /** The provider goes away, and with it everything that it shows. */
  readonly dispose = (): void => this.take(this.entries);

  /**
   * A page, a code or a link could lock the app with another dialog whenever one closes. After some in a row people get
   * the time to leave it.
   */
  private hasTurn(request: Origin): boolean {
    if (!isForOthers(request)) return true;
    const pause = this.inRow < MOST_IN_ROW ? IN_ROW_MS : PAUSE_MS;
    if (clock.monotonic() - this.othersLeft >= pause) {
      this.inRow = this.entries.filter(({ config }) => isForOthers(config)).length;
    }
    if (this.inRow >= MOST_IN_ROW) return false;
    this.inRow += 1;
    return true;
  }

  /** Whoever hears of the end may leave the screen that shows the modal, which ends it once more. */
  private toldOnce<Request extends Origin & Pick<KeptModal, 'props' | 'onClose'>>(request: Request) {
    const { props, onClose, ...settings } = request;
    return {
      ...settings,
      props: props && { ...props, onClose: once(props.onClose) },
      onClose: once(() => {
        if (isForOthers(request)) this.othersLeft = clock.monotonic();
        onClose?.();
      }),
    };
  }

  /** Whoever asked for a sheet that is open already hears, too, when it closes. */
  private joinSheet(open: SheetEntry, { props, onClose }: KeptContent & SheetOptions): void {
    const tellFirst = open.config.onClose;
    const tellAll = once(() => {
      callLater([props?.onClose, onClose]);
      tellFirst?.();
    });
    this.change(open, { ...open, config: { ...open.config, onClose: tellAll } });
  }

  /** Removes entries without an exit and tells those who wait for them. */
  private take(gone: readonly StackEntry[], from = this.entries): void {
    this.remove(gone, from);
    callLater(
      gone.flatMap((entry) =>
        isModal(entry)
          ? [entry.config.onClose, entry.config.onAfterClose]
          : [entry.config.props?.onClose, entry.config.onClose],
      ),
    );
  }

  private find<Entry extends StackEntry>(id: string, kind: (entry: StackEntry) => entry is Entry): Entry | undefined {
    return this.entries.filter(kind).find(({ config }) => config.id === id);
  }

  private change(entry: StackEntry, next: StackEntry): void {
    this.set(this.entries.map((other) => (other === entry ? next : other)));
  }

  private remove(gone: readonly StackEntry[], from = this.entries): void {
    this.set(from.filter((entry) => !gone.includes(entry)));
  }

  private set(entries: readonly StackEntry[]): void {
    this.entries = entries;
    for (const listener of this.listeners) listener();
  }
}
