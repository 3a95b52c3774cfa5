/**
 * Puts engagements on the screen, one at a time, and tells when they are there and when they are over. Also opens
 * the way to a brand's card.
 */
import { createRef } from 'react';
import { ActionObject, EngageAction } from '@/actions/vocabulary';
import { Registrations } from '@/cards/registrations';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { asText, getField } from '@/core/util/objects';
import { delay, isDoneWithin } from '@/core/util/timing';
import { isOfferShown } from '@/data/records/offers/offerQuery';
import { imageCache } from '@/platform/imageCache';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { EngageService } from './engageService';
import { EngageZarbo, type PopUpHandle } from './popup/EngageZarbo';
import type { PopUp } from './popup/popUp';
import { readRatingOptions } from './popup/presenter';
import { askForCamera, explainPermission, isExplained, isPrimerNeeded } from './primers/primers';
import { EngageRateAppDialog, type Rating } from './rating/EngageRateAppDialog';
import type { EngagementAnswer, EngagementRequest, Outcome } from './service/engagement';
import { EngageTicketCarousel } from './tickets/EngageTicketCarousel';
import { showUpdate } from './updates/showUpdate';
import type { UpdateCheck } from './updates/updateChecks';

const EMITTER = 'useEngagement';
/** What else was asked for with the ticket, a check-in for one, has its moment first. */
const TICKET_AFTER_MS = 300;
/** A pop-up whose pictures take longer comes without them. */
const PICTURES_WITHIN_MS = 1500;

const log = logger(EMITTER);

type End = (answer: EngagementAnswer) => void;

async function loadPictures({ brand, sharer, picture, welcomeOffer }: PopUp): Promise<void> {
  const profile = 'web';
  const links = [brand.imageUrl, sharer?.imageUrl, picture, welcomeOffer?.imageUrl].filter(
    (link) => link !== undefined,
  );
  await isDoneWithin(PICTURES_WITHIN_MS, Promise.all(links.map((link) => imageCache.prefetch(link, { profile }))));
}

export class EngagementHost {
  private isOver = false;
  private isTaken = false;
  /** Takes away what is on the screen. */
  private hide = (): void => undefined;
  /** It was taken away, and not closed by the person. */
  private isWithdrawn = false;

  private readonly registrations = new Registrations(() => this.withdraw());
  private readonly release = globalEventEmitter.on(
    Events.ENGAGEMENT_READY,
    (request) => this.receive(request),
    EMITTER,
  );

  constructor(
    private readonly engageService: Pick<EngageService, 'queueEngage' | 'findObstacle'> & {
      nextEngage(): Promise<unknown>;
    },
  ) {}

  dispose(): void {
    this.isOver = true;
    this.release();
    this.registrations.dispose();
  }

  /** Somebody is led to a screen: the pop-up over it comes again another time. */
  withdraw(): void {
    if (!this.isTaken) return;
    this.isWithdrawn = true;
    this.hide();
  }

  private async receive(request: EngagementRequest): Promise<void> {
    const { onOutcome, permission, force, resumeAction, asker } = request;
    if (!onOutcome && permission === 'camera') {
      await askForCamera(resumeAction, asker);
      return;
    }
    if (!onOutcome && (this.isTaken || force !== true)) {
      this.wait(request);
      return;
    }
    if (this.isTaken) {
      onOutcome?.('busy');
      return;
    }
    this.isTaken = true;
    const outcome = await this.show(request).catch((cause: unknown): Outcome => {
      log.warn('Nothing to show', { engageId: request.engageId }, cause);
      return 'void';
    });
    if (outcome !== 'shown') this.free();
    onOutcome?.(outcome);
  }

  /** Commands and screens ask for a prompt without knowing what the person is at by now. */
  private wait({ engageId, action, permission, variant, force, props }: EngagementRequest): void {
    const isPrimer = action === EngageAction.PRIMER;
    if (isPrimer && !isExplained(permission)) return;
    this.engageService.queueEngage({
      engageId: isPrimer ? `primer_${permission}` : engageId,
      object: ActionObject.ACTION,
      action,
      data: { options: isPrimer ? { permission, variant, force } : props },
    });
    void this.engageService.nextEngage();
  }

  private show(request: EngagementRequest): Promise<Outcome> {
    const { engageId, action } = request;
    const end: End = (answer) => this.end({ ...answer, engageId });
    switch (action) {
      case EngageAction.PRIMER:
        return this.showPrimer(request);
      case EngageAction.RATEAPP:
        return this.showRating(request, end);
      case EngageAction.TICKET:
        return this.showTickets(request, end);
      case EngageAction.UPDATE_REQUIRED:
      case EngageAction.UPDATE_RECOMMENDED:
        void showUpdate(request.props as UpdateCheck, this.wasWithdrawn).then(() => end({}));
        return Promise.resolve('shown');
      default:
        return this.showPopUp(request.props as PopUp, end);
    }
  }

  private readonly wasWithdrawn = (): boolean => this.isWithdrawn;

  /** A moment ago the person was free, but they may have begun something since, or be on their way to a screen. */
  private isFree(): boolean {
    return !this.isOver && !this.isWithdrawn && !this.engageService.findObstacle();
  }

  private free(): void {
    this.isTaken = false;
    this.isWithdrawn = false;
    this.hide = () => undefined;
  }

  private end(answer: EngagementAnswer): void {
    const isInterrupted = answer.isInterrupted ?? this.isWithdrawn;
    this.free();
    globalEventEmitter.emit(Events.ENGAGEMENT_CLOSED, { ...answer, ...(isInterrupted && { isInterrupted }) }, EMITTER);
  }

  private hideBy(modal: Promise<string>): void {
    this.hide = () => void modal.then((id) => ModalManager.hideModal(id));
  }

  private async showPopUp(popUp: PopUp, end: End): Promise<Outcome> {
    await loadPictures(popUp);
    if (!this.isFree()) return 'busy';
    const content = createRef<PopUpHandle>();
    let isAnswered = false;
    const onAnswer = (): void => {
      isAnswered = true;
      this.free();
    };
    this.hideBy(
      ModalManager.showModal({
        component: EngageZarbo,
        props: { 'aria-label': popUp.title ?? popUp.brand.name, popUp, ref: content, onAnswer },
        renderModal: true,
        animationType: 'none',
        backdrop: false,
        backdropDismiss: false,
        onBack: () => content.current?.goBack(),
        // Its buttons tell the answer themselves.
        onClose: () => (isAnswered ? undefined : end({ isInterrupted: true })),
      }),
    );
    return 'shown';
  }

  private async showTickets({ props }: EngagementRequest, end: End): Promise<Outcome> {
    const offerIds = (getField(props, 'ids', 'list') ?? []).flatMap((id) => asText(id) ?? []);
    // They may be on their way to the phone, and are news of their own then.
    const known = await getPartyServices().offerRepository.findByIds(offerIds);
    if (!known.some((offer) => isOfferShown(offer, new Date()))) return 'void';
    await delay(TICKET_AFTER_MS);
    if (!this.isFree()) return 'busy';
    this.hideBy(
      ModalManager.showModal({
        component: EngageTicketCarousel,
        props: { offerIds, initialIndex: getField(props, 'initialIndex', 'number') },
        position: 'full',
        animationType: 'fade',
        backdrop: 'blur',
        blurAmount: 10,
        blurType: 'dark',
        backdropDismiss: false,
        onClose: () => end({}),
      }),
    );
    return 'shown';
  }

  private async showRating({ engageId, props }: EngagementRequest, end: End): Promise<Outcome> {
    let isRated = false;
    const onAnswer = ({ rating, feedback }: Rating): void => {
      isRated = true;
      if (feedback) globalEventEmitter.emit(Events.RATING_REVIEWED, { rating, feedback }, EMITTER);
      else globalEventEmitter.emit(Events.RATING_RATED, { rating }, EMITTER);
    };
    this.hideBy(
      ModalManager.showModal({
        component: EngageRateAppDialog,
        props: { ...readRatingOptions(props), onAnswer },
        onClose: () => {
          const event = isRated ? Events.ENGAGEMENT_ACCEPTED : Events.ENGAGEMENT_DECLINED;
          if (!this.isWithdrawn) globalEventEmitter.emit(event, { engageId }, EMITTER);
          end({});
        },
      }),
    );
    return 'shown';
  }

  private async showPrimer({ engageId, permission, force, resumeAction, asker }: EngagementRequest): Promise<Outcome> {
    if (permission === 'camera') await askForCamera(resumeAction, asker);
    if (!isExplained(permission) || !(await isPrimerNeeded(permission, force === true))) return 'void';
    if (this.isOver || (force !== true && !this.isFree())) return 'busy';
    void explainPermission(permission, this.wasWithdrawn).then((isGiven) => {
      if (this.isWithdrawn) {
        this.end({ engageId });
        return;
      }
      this.free();
      const { ENGAGEMENT_ACCEPTED, ENGAGEMENT_DECLINED } = Events;
      globalEventEmitter.emit(isGiven ? ENGAGEMENT_ACCEPTED : ENGAGEMENT_DECLINED, { engageId }, EMITTER);
    });
    return 'shown';
  }
}
