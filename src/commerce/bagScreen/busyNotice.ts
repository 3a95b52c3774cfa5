/** Warns, once in a while, that the chosen place has a lot to do at that time. */
import { useEffect } from 'react';
import type { Translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { storageRegistry } from '@/core/storage/stores';
import { getField, isObject, type PlainObject, parseJson } from '@/core/util/objects';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import type { Bag } from '../bag';
import { checkFulfillmentAvailability } from '../service/inventory';

const ENTRY = 'fulfillment';
const SILENCE_MS = 1_800_000;
const AFTER_LAST_CHANGE_MS = 1000;
const MINUTE = 60_000;

function readNotices(): PlainObject {
  const notices = parseJson(storageRegistry.BAG.getString(ENTRY));
  return isObject(notices) ? notices : {};
}
const nameOf = (key: string): string => `busy-notified-until:${key}`;

const wasTold = (key: string): boolean => (getField(readNotices(), nameOf(key), 'number') ?? 0) > Date.now();

/** 0 forgets it, so that a later rush is told of again. */
function remember(key: string, until: number): void {
  const notices = readNotices();
  if (until > 0 || nameOf(key) in notices) {
    storageRegistry.BAG.set(ENTRY, JSON.stringify({ ...notices, [nameOf(key)]: until }));
  }
}

function formatWait(minutes: number, t: Translate): string {
  if (minutes >= 60) return t('duration.hour', { count: Math.floor(minutes / 60) });
  return t('duration.minute', { count: Math.max(5, Math.round(minutes / 5) * 5) });
}

async function lookForRush(bag: Bag, t: Translate, isGone: () => boolean): Promise<void> {
  const { remoteService, personService } = getPartyServices();
  const availability = await checkFulfillmentAvailability(remoteService, personService.getPersonId(), bag);
  if (isGone()) return;
  const start = Date.parse(bag.fulfillment?.scheduled?.minTime ?? '') || 0;
  const key = `${bag.masterId}${bag.fulfillment?.type}${start}`;
  if (!availability?.isBusy) {
    remember(key, 0);
    return;
  }
  const wait = Math.round(((availability.firstStart ?? 0) - (start || Date.now())) / MINUTE);
  if (wait <= 0 || wasTold(key)) return;
  remember(key, Date.now() + SILENCE_MS);
  const message = t('bag.fulfillmentBusyMessage', { time: formatWait(wait, t) });
  await showSystemDialog({ title: t('bag.fulfillmentBusyTitle'), message });
}

export function useBusyNotice(bag: Bag | null): void {
  const { t } = useTranslation();
  useEffect(() => {
    if (!bag?.fulfillment || !bag.masterId || !bag.policy) return;
    let isGone = false;
    const timer = setTimeout(() => void lookForRush(bag, t, () => isGone), AFTER_LAST_CHANGE_MS);
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [bag, t]);
}
