import { createWidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { ActionWidget } from '@/widgets/action/actionWidget';
import { CheckInWidget } from '@/widgets/checkIn/checkInWidget';
import { AccountWidget } from '@/widgets/links/accountWidget';
import { UriWidget } from '@/widgets/links/uriWidget';
import { bootstrapWidgetServices } from '@/widgets/service/bootstrap';
import { WifiWidget } from '@/widgets/wifi/wifiWidget';
import type { Area } from './area';

export const widgets = {
  services: {
    widgetDataRepository: ({ eventEmitter }) => createWidgetDataRepositoryService(eventEmitter),
    widgetService: (services, { createWidget }) => {
      const { eventEmitter, spotSessionManager } = services;
      return bootstrapWidgetServices({ createWidget, eventEmitter, spotSessionManager }).widgetService;
    },
  },
  widgets: {
    account: () => AccountWidget,
    action: () => ActionWidget,
    checkin: () => CheckInWidget,
    uri: () => UriWidget,
    wifi: () => WifiWidget,
  },
} satisfies Area;
