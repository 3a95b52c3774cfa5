import { AppError } from '@/core/errors/appError';
import { globalI18nManager } from '@/core/i18n/manager';
import { standIns } from '@/platform/standIns';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { tellOfFailure } from './order/checkout';

it('asks for patience while an order is on its way, and calls nothing wrong', async () => {
  await globalI18nManager.init();
  await tellOfFailure(new AppError({ code: 'bag_locked' }), () => undefined);
  expect(standIns.shownAlerts).toEqual([]);
  expect(OverlayManager.getItems()).toMatchObject([
    { props: { message: 'Your bag is being checked out. One moment, please.' } },
  ]);
});
