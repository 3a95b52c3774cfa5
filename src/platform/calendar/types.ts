export interface PhoneCalendar {
  readonly id: string;
  /** The one that new events go to unless somebody chooses. */
  readonly isPrimary: boolean;
}

interface Recurrence {
  readonly frequency: 'daily' | 'weekly' | 'monthly' | 'yearly';
  /** Every second week: 2. */
  readonly interval?: number;
  /** How often in all; an end date counts in its place. */
  readonly occurrence?: number;
  readonly endDate?: Date;
}

export interface NewCalendarEvent {
  readonly title: string;
  readonly startDate: Date;
  readonly endDate: Date;
  readonly allDay?: boolean;
  readonly location?: string;
  readonly notes?: string;
  readonly url?: string;
  readonly timeZone?: string;
  readonly recurrence?: Recurrence;
  /** Minutes before the start. */
  readonly alarms?: readonly number[];
}

export interface CalendarEvent {
  readonly id: string;
  readonly calendarId: string;
  readonly title: string;
  /** ISO texts. */
  readonly startDate: string;
  readonly endDate: string;
  readonly allDay: boolean;
  readonly location: string;
  readonly notes: string;
  readonly url?: string;
}

/** The phone's calendar. All but `openAt` need the calendar permission. */
export interface Calendar {
  list(): Promise<PhoneCalendar[]>;
  /** Returns the new event's id. */
  add(calendarId: string, event: NewCalendarEvent): Promise<string>;
  find(eventId: string): Promise<CalendarEvent | null>;
  /** False when there is no such event. */
  remove(eventId: string): Promise<boolean>;
  /** Shows a day in the calendar app. */
  openAt(time: Date): Promise<void>;
}
