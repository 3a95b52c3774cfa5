/**
 * Opens the way to a brand's card when an action, a card or the library asks for it. One at a time:
 * what somebody fills in is never replaced, and one further request waits until it is done. Nothing
 * else pops up meanwhile.
 */
import { createRef } from 'react';
import type { ZarboRequest } from '@/actions/command/invitation';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { DND_ALL, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { detachBrandStyle } from '@/shared/ui/theme/roles';
import { openCard } from './openCard';
import {
  CardRegistrationFlow,
  type CardRegistrationFlowProps,
  type RegistrationFlowHandle,
} from './registration/CardRegistrationFlow';
import type { CardRegistrationRequest } from './registrationRequest';

const EMITTER = 'useEngagement';
/** The trigger of an invitation that nobody has asked for. */
const CAME_BY_ITSELF = 'zarbo';
const log = logger(EMITTER);

type Request = Omit<CardRegistrationFlowProps, 'ref' | 'visible' | 'onComplete' | 'onDismiss'>;

interface HostedFlowProps extends Omit<CardRegistrationFlowProps, 'onDismiss'> {
  /** What screen readers call the whole layer. */
  readonly title?: string;
  /** Comes from the modal. */
  readonly onClose: () => void;
}

const HostedFlow = ({ title: _title, onClose, ...flow }: HostedFlowProps) => (
  <CardRegistrationFlow {...flow} onDismiss={onClose} />
);

/** Whoever says "later" finds the card in the wallet. */
function putOff(cardId: string): void {
  // A sign-out may have ended it.
  if (!hasPartyServices()) return;
  getPartyServices()
    .cardService.markNotified([cardId])
    .catch((cause: unknown) => log.warn('The card waits', { cardId }, cause));
}

/** An offer without words is none. */
const offerOf = ({ name, summary, imageUrl }: NonNullable<Request['welcomeOffer']>): Request['welcomeOffer'] =>
  name || summary ? { name, summary: summary ?? '', imageUrl } : undefined;

export class Registrations {
  private open: Request | null = null;
  private waiting: Request | null = null;
  private isOver = false;
  private readonly releases = [
    globalEventEmitter.on(Events.CARD_ZARBO_ACCEPT, (request) => this.invite(request), EMITTER),
    globalEventEmitter.on(Events.CARD_REGISTRATION_REQUESTED, (request) => this.register(request), EMITTER),
    globalEventEmitter.on(Events.CARD_REGISTRATION_COMPLETE, ({ cardId }) => this.showRegistered(cardId), EMITTER),
  ];

  /** `makeRoom` takes away a pop-up that is on the screen. */
  constructor(private readonly makeRoom: () => void) {}

  dispose(): void {
    this.isOver = true;
    this.waiting = null;
    for (const end of this.releases) end();
  }

  private invite({ brand, brandStyle, welcomeOffer, ...request }: ZarboRequest): void {
    if (!request.cardId || !request.masterId) return;
    this.ask({
      ...request,
      brand: { ...brand, name: brand.name || translate('card.one') },
      brandStyle: detachBrandStyle(brandStyle),
      welcomeOffer: welcomeOffer && offerOf(welcomeOffer),
    });
  }

  private register(request: CardRegistrationRequest): void {
    const { cardId, masterId, personId, trigger } = request;
    if (!cardId || !masterId || !personId) {
      const has = { hasCardId: Boolean(cardId), hasMasterId: Boolean(masterId), hasPersonId: Boolean(personId) };
      log.debug('CARD_REGISTRATION_REQUESTED validation failed', has);
      return;
    }
    const added = { cardId, masterId, trigger, addSource: 'registration_requested' };
    globalEventEmitter.emit(Events.CARD_ADD, added, EMITTER);
    this.ask({ ...request, initialStage: request.initialStage ?? 'form', mode: request.mode ?? 'add' });
  }

  private ask(request: Request): void {
    if (!this.open) this.show(request);
    else if (this.open.masterId !== request.masterId) this.waiting = request;
  }

  private show(request: Request): void {
    this.open = request;
    this.makeRoom();
    store.dispatch(lock(DND_ALL));
    let isCompleted = false;
    const complete = (cardId: string): void => {
      isCompleted = true;
      openCard(cardId);
    };
    const flow = createRef<RegistrationFlowHandle>();
    void ModalManager.showModal({
      component: HostedFlow,
      props: { ...request, title: request.brand.name, ref: flow, onComplete: complete },
      renderModal: true,
      position: 'full',
      animationType: 'none',
      backdrop: false,
      backdropDismiss: false,
      onBack: () => flow.current?.goBack(),
      onClose: () => this.finish(request, isCompleted),
    });
  }

  /** However it ended: also when the person signs out in the middle of it. */
  private finish({ cardId, trigger }: Request, isCompleted: boolean): void {
    this.open = null;
    if (trigger === CAME_BY_ITSELF && !isCompleted) putOff(cardId);
    globalEventEmitter.emit(Events.ENGAGEMENT_CLOSED, { engageId: cardId, sessionDismiss: !isCompleted }, EMITTER);
    store.dispatch(release(DND_ALL));
    globalEventEmitter.emit(Events.DND_RELEASED, { dndContext: DND_ALL }, EMITTER);
    const next = this.waiting;
    this.waiting = null;
    if (next && !this.isOver) this.show(next);
  }

  /** The flow shown here opens its card itself, at the moment when that flies. */
  private showRegistered(cardId: string): void {
    if (cardId && !this.open) openCard(cardId);
  }
}
