/** The classes of widgets, one for each kind. */
import { AppletWidget } from '@/applets/widgets/appletWidget';
import { ShopifyWidget } from '@/applets/widgets/shopifyWidget';
import { WebWidget } from '@/applets/widgets/webWidget';
import { BalanceWidget } from '@/cards/balance/balanceWidget';
import { BagWidget } from '@/commerce/bagWidget';
import { ProductWidget, ShopWidget } from '@/commerce/shopWidgets';
import type { PartyServices } from '@/core/services';
import { MessagesWidget, ReceiptsWidget } from '@/messages/messagesWidget';
import { NotifyWidget } from '@/notifications/notifyWidget';
import { OffersWidget, TicketsWidget } from '@/offers/offersWidget';
import { PaymentWidget } from '@/payments/paymentWidget';
import { PayWidget } from '@/payments/payWidget';
import { OpeningHoursWidget } from '@/places/openingHoursWidget';
import { PlaceWidget } from '@/places/placeWidget';
import { RewardsWidget } from '@/rewards/rewardsWidget';
import { ScannerWidget } from '@/scanning/scannerWidget';
import { ShareWidget } from '@/sharing/shareWidget';
import { ActionWidget } from '@/widgets/action/actionWidget';
import type { BaseWidget } from '@/widgets/baseWidget';
import { CheckInWidget } from '@/widgets/checkIn/checkInWidget';
import { AccountWidget } from '@/widgets/links/accountWidget';
import { UriWidget } from '@/widgets/links/uriWidget';
import type { CreateWidget } from '@/widgets/service/cardWidgets';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import type { WidgetKind } from '@/widgets/vocabulary';
import { WifiWidget } from '@/widgets/wifi/wifiWidget';

type WidgetClass = new (definition: WidgetDefinition, context: WidgetContext, services: PartyServices) => BaseWidget;

const CLASSES: { readonly [Kind in WidgetKind]: WidgetClass } = {
  account: AccountWidget,
  action: ActionWidget,
  applet: AppletWidget,
  bag: BagWidget,
  balance: BalanceWidget,
  checkin: CheckInWidget,
  message: MessagesWidget,
  notify: NotifyWidget,
  offer: OffersWidget,
  openinghours: OpeningHoursWidget,
  pay: PayWidget,
  payment: PaymentWidget,
  place: PlaceWidget,
  product: ProductWidget,
  receipt: ReceiptsWidget,
  reward: RewardsWidget,
  scanner: ScannerWidget,
  share: ShareWidget,
  shop: ShopWidget,
  shopify: ShopifyWidget,
  ticket: TicketsWidget,
  uri: UriWidget,
  web: WebWidget,
  wifi: WifiWidget,
};

export const widgetFactory =
  (servicesOf: () => PartyServices): CreateWidget =>
  (definition, context) =>
    new CLASSES[definition.kind](definition, context, servicesOf());
