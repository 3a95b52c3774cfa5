import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { Qualification } from '@/cards/services/qualification';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { useCardMaster } from '@/data/hooks/cardMasters';
import { useRealmQuery, useRecordTime } from '@/data/hooks/live';
import { useCurrentPerson } from '@/data/hooks/persons';
import { type Card, CardQuery } from '@/data/records/cards/card';
import { type CTALabels, isPaidProgram, resolveCTAPresentment } from './ctaPresentment';

const log = logger('usePresentment');

/** The server has the last word anyway, so a free program is worth the try. */
const ANYBODY: Partial<Qualification> = { qualified: true };

function useLabels(): CTALabels {
  const { t } = useTranslation();
  return useMemo(
    () => ({
      viewCard: t('card.view'),
      addCard: t('card.add'),
      pricingUnavailable: t('cardLibrary.cta.pricingUnavailable'),
      joinNow: t('cardLibrary.cta.joinNow'),
      renewNow: t('cardLibrary.cta.renewNow'),
      upgradeNow: t('cardLibrary.cta.upgradeNow'),
      buyGiftCard: t('cardLibrary.cta.buyGiftCard'),
    }),
    [t],
  );
}

async function qualify(masterId: string, personId: string, isPaid: boolean): Promise<Partial<Qualification> | null> {
  try {
    return await getPartyServices().cardMasterService.getQualified(masterId, personId);
  } catch (cause) {
    log.warn('Qualification failed', { masterId }, cause);
    return isPaid ? null : ANYBODY;
  }
}

/** What the person can do with the program, asked again whenever their cards of it change. */
export function usePresentment(masterId: string) {
  const master = useCardMaster(masterId);
  const personId = useCurrentPerson()?.id;
  const now = useRecordTime();
  const cards = useRealmQuery<Card>(
    'Card',
    (all) => all.filtered(CardQuery.active, now).filtered('masterId == $0 && personId == $1', masterId, personId ?? ''),
    [now, masterId, personId],
  );
  const labels = useLabels();
  const isKnown = master !== null;
  const isPaid = isKnown && isPaidProgram(master);
  const [answer, setAnswer] = useState<{ qualification: Partial<Qualification> | null; cards: typeof cards }>();
  const latest = useRef<typeof cards | null>(null);
  const ask = useCallback(async () => {
    if (!isKnown || !personId) return;
    latest.current = cards;
    const qualification = await qualify(masterId, personId, isPaid);
    if (latest.current === cards) setAnswer({ qualification, cards });
  }, [isKnown, isPaid, masterId, personId, cards]);
  useEffect(() => void ask(), [ask]);

  const qualification = answer?.qualification;
  const presentment = useMemo(
    () => (master && qualification ? resolveCTAPresentment(master, qualification, cards, labels) : undefined),
    [master, qualification, cards, labels],
  );
  return {
    master,
    personId,
    qualification,
    presentment,
    /** False from a change of the person's cards until it is known what that changes here. */
    isCurrent: answer?.cards === cards,
    hasFailed: qualification === null,
    retry: ask,
  };
}
