/** The classes of widgets, one for each kind. An area that is built brings its own; until then cards go without. */
import { AppletWidget } from '@/applets/widgets/appletWidget';
import { WebWidget } from '@/applets/widgets/webWidget';
import type { PartyServices } from '@/core/services';
import { MessagesWidget, ReceiptsWidget } from '@/messages/messagesWidget';
import { OffersWidget, TicketsWidget } from '@/offers/offersWidget';
import { RewardsWidget } from '@/rewards/rewardsWidget';
import { ShareWidget } from '@/sharing/shareWidget';
import { ActionWidget } from '@/widgets/action/actionWidget';
import type { BaseWidget } from '@/widgets/baseWidget';
import { CheckInWidget } from '@/widgets/checkIn/checkInWidget';
import { AccountWidget } from '@/widgets/links/accountWidget';
import { UriWidget } from '@/widgets/links/uriWidget';
import type { CreateWidget } from '@/widgets/service/cardWidgets';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import type { WidgetKind } from '@/widgets/vocabulary';

type WidgetClass = new (definition: WidgetDefinition, context: WidgetContext, services: PartyServices) => BaseWidget;

const CLASSES: { readonly [Kind in WidgetKind]?: WidgetClass } = {
  account: AccountWidget,
  action: ActionWidget,
  applet: AppletWidget,
  checkin: CheckInWidget,
  message: MessagesWidget,
  offer: OffersWidget,
  receipt: ReceiptsWidget,
  reward: RewardsWidget,
  share: ShareWidget,
  ticket: TicketsWidget,
  uri: UriWidget,
  web: WebWidget,
};

export const widgetFactory =
  (servicesOf: () => PartyServices): CreateWidget =>
  (definition, context) => {
    const Widget = CLASSES[definition.kind];
    return Widget ? new Widget(definition, context, servicesOf()) : null;
  };
