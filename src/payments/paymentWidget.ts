/** Leads to how the person pays, where that can be changed or where there is something saved. */
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';
import { countSavedMethods } from './service/savedMethods';

interface Services extends WidgetServices {
  settingsService: { getPayments(): object };
}

const CHANGES = [Events.PAYMENT_METHOD_ADDED, Events.PAYMENT_METHOD_REMOVED, Events.PAYMENT_METHOD_UPDATED];

export class PaymentWidget extends BaseWidget<Services> {
  override async initialize(): Promise<void> {
    await super.initialize();
    for (const event of CHANGES) this.follow<string>(event, this.refresh);
    await this.refresh();
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, context } = this;
    const params = { cardId, masterId: context.cardMaster.id, personId: context.personId, widgetKey };
    this.navigate({ route: 'PaymentManagement', title, params });
  }

  readonly refresh = async (): Promise<void> => {
    // One provider, or a list of them.
    const takesCards = Boolean(getValue(this.services.settingsService.getPayments(), 'config.card'));
    const isOffered = takesCards || (await countSavedMethods(this.context.personId)) > 0;
    if (!this.isDestroyed) this.setVisible(this.definition.visible && isOffered);
  };
}
