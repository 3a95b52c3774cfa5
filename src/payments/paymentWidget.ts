/** Leads to how the person pays, where that can be changed or where there is something saved. */
import { Events } from '@/core/events/catalogue';
import { getCountry } from '@/core/locale/locale';
import { getValue } from '@/core/util/objects';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';
import { countSavedMethods } from './service/savedMethods';

interface Services extends WidgetServices {
  /** Built when it is first needed. */
  paymentService: { getSupportedMethods(types: readonly string[]): Promise<readonly string[]> };
  settingsService: { getPayments(): object };
}

const CHANGES = [Events.PAYMENT_METHOD_ADDED, Events.PAYMENT_METHOD_REMOVED, Events.PAYMENT_METHOD_UPDATED];

const SUPPORTED_METHODS: readonly string[] = [
  PaymentMethodType.CARD,
  PaymentMethodType.APPLEPAY,
  PaymentMethodType.GOOGLEPAY,
  PaymentMethodType.ALIPAY,
  PaymentMethodType.GRABPAY,
  PaymentMethodType.LINEPAY,
  PaymentMethodType.PAYNOW,
  PaymentMethodType.STOREDVALUE,
];

export class PaymentWidget extends BaseWidget<Services> {
  private supported: readonly string[] = [];

  override async initialize(): Promise<void> {
    await super.initialize();
    for (const event of CHANGES) this.follow<string>(event, this.refresh);
    await Promise.all([this.refresh(), this.refreshSupportedMethods()]);
  }

  protected open(): void {
    const { cardId, key: widgetKey, label: title, context } = this;
    const { personId, cardMaster } = context;
    const place = { currentCountry: getCountry(), hasRegionalSupport: this.hasRegionalSupport };
    const params = { cardId, masterId: cardMaster.id, personId, widgetKey, ...place };
    this.navigate({ route: 'PaymentManagement', title, params });
  }

  /** Of those that the widget stands for, the ones that this phone can pay with. */
  getSupportedMethods(): readonly string[] {
    return this.supported;
  }

  isMethodSupported(type: string): boolean {
    return this.supported.includes(type);
  }

  /** Never fails: cards can be paid with everywhere. */
  async refreshSupportedMethods(): Promise<void> {
    try {
      this.supported = await this.services.paymentService.getSupportedMethods(SUPPORTED_METHODS);
      const { id, kind, key, supported: data } = this;
      this.emit(Events.WIDGET_DATA_UPDATED, { id, kind, key, dataType: 'supported_methods', data });
    } catch (cause) {
      this.supported = [PaymentMethodType.CARD];
      this.emitError('refresh_supported_methods_failed', cause);
    }
  }

  /** Whether cards can be saved here. The settings name one provider, or a list of them. */
  private get hasRegionalSupport(): boolean {
    return Boolean(getValue(this.services.settingsService.getPayments(), 'config.card'));
  }

  readonly refresh = async (): Promise<void> => {
    const isOffered = this.hasRegionalSupport || (await countSavedMethods(this.context.personId)) > 0;
    if (!this.isDestroyed) this.setVisible(this.definition.visible && isOffered);
  };
}
