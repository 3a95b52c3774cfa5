import { useRef } from 'react';
import { addCalendarEvent, openCalendarAt } from '@/core/device/calendarEvents';
import { toAppError } from '@/core/errors/appError';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { isAhead } from '@/core/time/period';
import { getText } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { links } from '@/platform/links';
import { permissions } from '@/platform/permissions';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import { namedAs } from '../offerNames';
import { ticketNotes } from './ticketFields';

const log = logger('useTicketCalendar');
const MINUTES_BEFORE = 60;

/** With the brand in front, unless the event names it already. */
function eventTitle(ticket: Offer): string {
  const [title, brand] = [namedAs(ticket), ticket.brand ?? ''];
  const isNamed = title.toLocaleLowerCase().includes(brand.toLocaleLowerCase());
  return title && brand && !isNamed ? `${brand}: ${title}` : title || brand;
}

/** Puts a ticket's event into the phone's calendar, with a reminder an hour before where there is still time for one. */
export function useTicketCalendar(ticket: Offer): () => Promise<void> {
  const { t } = useTranslation();
  const isRunning = useRef(false);

  const explain = async (): Promise<void> => {
    const title = t('permissions.titleTemplate', { feature: t('permissions.features.calendar') });
    const buttons = [{ title: t('buttons.cancel'), style: 'cancel' as const }, { title: t('buttons.settings') }];
    const message = t('permissions.descriptions.calendar');
    if ((await showSystemDialog({ title, message, buttons })) === 1) await links.openAppSettings();
  };

  const add = async (): Promise<void> => {
    const answer = await permissions.request('calendar');
    if (answer !== 'granted' && answer !== 'limited') return explain();
    const { startTime, endTime } = ticket;
    const start = startTime ?? new Date();
    // Who adds an event that begins sooner, or has begun, hears nothing more of it.
    const isReminded = isAhead(start.getTime() - MINUTES_BEFORE * 60_000);
    const event = await addCalendarEvent(eventTitle(ticket), {
      startDate: start.toISOString(),
      endDate: (endTime ?? start).toISOString(),
      alarms: isReminded ? [{ relativeOffset: -MINUTES_BEFORE }] : [],
      location: getText(ticket.venue, 'shortAddress') ?? '',
      notes: ticketNotes(ticket),
    });
    if (!event) throw new Error('The calendar does not know the event');
    const buttons = [{ title: t('buttons.ok') }, { title: t('buttons.view') }];
    const message = isReminded ? t('reminders.calendar.minutes', { time: MINUTES_BEFORE }) : undefined;
    if ((await showSystemDialog({ title: t('reminders.calendar.added'), message, buttons })) === 1) {
      await openCalendarAt(start);
    }
  };

  return async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      await add();
    } catch (cause) {
      log.warn('Failed to add calendar event', {}, toAppError(cause));
      void showErrorToast(t('ticket.calendarFailed'));
    } finally {
      isRunning.current = false;
    }
  };
}
