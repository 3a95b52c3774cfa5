/** Uses the offer of a card in the way that its brand wants, and knows how that went. */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { clipboard } from '@/platform/clipboard';
import { requireNetwork } from '@/remote/network/requireNetwork';
import type { SlideButtonHandle } from '@/shared/ui/buttons/SlideToConfirm';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import type { TurningCardHandle } from '../cardBody/TurningCard';
import { authorizationByTill } from '../reading/authorization';
import { readTag, scanCode } from '../reading/readCode';
import { inNameOfShop, runOwnActions } from '../redemption/ownActions';
import { isToldAlready, type RedemptionOptions } from '../redemption/redemptions';
import { hasCodeForStaff, type RedemptionConfig } from './redemptionConfig';

/** What a command has chosen for the offer, which the person only has to confirm. */
export interface PendingRedemption {
  readonly items?: readonly PlainObject[];
  readonly through?: PlainObject;
  readonly actions?: readonly PlainObject[];
  /** It was for this use alone: the next one must not open the machine again. */
  readonly forget?: () => void;
}

interface RedemptionOptionsOfCard {
  readonly offer: Offer;
  readonly config: RedemptionConfig;
  readonly pending?: PendingRedemption;
  readonly card: RefObject<TurningCardHandle | null>;
  readonly slide: RefObject<SlideButtonHandle | null>;
}

const RESULT_MS = 2000;

export function useRedemption({ offer, config, pending, card, slide }: RedemptionOptionsOfCard) {
  const { t } = useTranslation();
  const { id } = offer;
  const [isBusy, setBusy] = useState(false);
  const [result, setResult] = useState<boolean | null>(null);
  const [error, setError] = useState<string | null>(null);
  /** The offer that the state is about. A pile moves on to its next one in the same place. */
  const [stateOf, setStateOf] = useState(id);
  const shownId = useRef(id);
  const reset = (): void => {
    setBusy(false);
    setResult(null);
    setError(null);
  };
  if (stateOf !== id) {
    setStateOf(id);
    reset();
  }
  useEffect(() => {
    shownId.current = id;
    return () => {
      shownId.current = '';
    };
  }, [id]);

  useEffect(() => {
    if (result === null) return;
    const timer = setTimeout(() => setResult(null), RESULT_MS);
    return () => clearTimeout(timer);
  }, [result]);

  /** Fails with what the person can read. A refusal that comes late takes the code away again. */
  const redeem = async (onUsed: () => void, { channel, ...options }: RedemptionOptions = {}): Promise<void> => {
    const { offerService, offerIntegrationService, personService } = getPartyServices();
    const front = card.current;
    const personId = personService.getPersonId();
    const chosen = { items: pending?.items, through: pending?.through, ...options };
    const { refusal } = await (channel
      ? offerIntegrationService.processMultiChannelRedemption(id, personId, channel, chosen)
      : offerService.redeemOffer(id, personId, chosen));
    onUsed();
    pending?.forget?.();
    void refusal.then((cause) => {
      if (!cause) return;
      // A pile may show the code of its next one by then.
      if (shownId.current === id) front?.hideCode();
      feel('notificationError');
      void showErrorToast(errMessage(cause));
    });
  };

  /** What the command that led here wants comes before the offer's own. */
  const follow = async (use: () => Promise<void>): Promise<void> => {
    const services = getPartyServices();
    const own = config.actions.length > 0 ? await inNameOfShop(offer, config.actions, services) : [];
    await runOwnActions(offer, [...(pending?.actions ?? []), ...own], use, services);
  };

  /** One use at a time; what comes of it after the offer has gone from the card is nobody's business. */
  const run = async (work: () => Promise<void>): Promise<boolean> => {
    const isShown = () => shownId.current === id;
    setBusy(true);
    setError(null);
    try {
      await work();
      return isShown();
    } catch (cause) {
      feel('notificationError');
      const error = toAppError(cause);
      if (isShown() && !isToldAlready(error)) setError(errMessage(error));
      return false;
    } finally {
      if (isShown()) setBusy(false);
    }
  };

  const confirm = async (): Promise<boolean> => {
    const { remain } = offer.redemption ?? {};
    const count = Math.max(0, (remain ?? 1) - 1);
    const buttons = [
      { title: t('buttons.cancel'), style: 'cancel' as const },
      { title: config.buttonLabel ?? t('offer.redeem.default') },
    ];
    // Nobody stands at a till where no code is looked at, or in a shop on the web.
    const isAtTill = hasCodeForStaff(offer) && config.action?.scope !== 'online';
    const message = count === 0 && !isAtTill ? t('common.cannotBeUndone') : t('offer.redeem.confirmMessage', { count });
    return (await showSystemDialog({ title: t('offer.redeem.confirmTitle'), message, buttons })) === 1;
  };

  const onSlide = async (): Promise<void> => {
    const mayBegin = offer.options?.redeemOnline !== true || requireNetwork();
    if (!mayBegin || !(await confirm())) {
      slide.current?.reset();
      // For whoever has held the screen still, or cleared it, for the slide.
      emitSystemEvent(Events.UI_SCROLL_UNLOCK);
      emitSystemEvent(Events.UI_HEADER_SHOW);
      return;
    }
    const showCode = (): void => {
      if (config.showCodeAfterRedeem && shownId.current === id) void card.current?.showCode().catch(() => undefined);
    };
    await run(() => follow(() => redeem(showCode)));
    slide.current?.reset();
  };

  const onActions = async (): Promise<void> => {
    await run(async () => {
      if (config.code && config.showCodeAfterRedeem) {
        await clipboard.write(config.code);
        feel('notificationSuccess');
      }
      await follow(() => redeem(() => undefined));
    });
  };

  /** The shop allows it by its code or its tag; the person sees whether it did. */
  const onRead = async (authorize: 'scan' | 'nfc'): Promise<void> => {
    feel('impactMedium');
    let [isRead, isUsed] = [false, false];
    const isDone = await run(async () => {
      const code =
        authorize === 'nfc'
          ? await readTag('offer-redemption')
          : await scanCode(t('offer.redeem.scanHint'), ['QRCODE', 'CODE128']);
      if (!code) return;
      isRead = true;
      const succeed = (): void => {
        isUsed = true;
        feel('notificationSuccess');
      };
      await redeem(succeed, { channel: code.by, authorizationData: authorizationByTill(code) });
      // Not before the shop has agreed: any code can be held to the camera, and a machine would open for it.
      await follow(async () => undefined);
    });
    // What follows may have failed, which says so itself.
    if (isRead && isUsed === isDone && shownId.current === id) setResult(isUsed);
  };

  return { isBusy, result, error, reset, onSlide, onActions, onRead };
}
