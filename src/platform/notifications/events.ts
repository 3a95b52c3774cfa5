import { Listeners } from '../listeners';
import type { LocalNotification, NotificationEvent, PressedNotification } from './types';

/** Who hears of what becomes of the app's own notifications. */
export class NotificationEvents {
  readonly presses = new Listeners<PressedNotification>();
  readonly dismissals = new Listeners<LocalNotification>();
  onBackground: ((event: NotificationEvent) => Promise<void>) | undefined;

  /** While the app is in front. */
  tell({ type, notification }: NotificationEvent): void {
    if (type === 'pressed') this.presses.tell(notification);
    if (type === 'dismissed') this.dismissals.tell(notification);
  }

  async tellBehind(event: NotificationEvent): Promise<void> {
    if (this.onBackground) await this.onBackground(event);
    else this.tell(event);
  }
}
