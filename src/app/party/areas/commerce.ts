import { BagActionCommand } from '@/commerce/bagCommand';
import { BagWidget } from '@/commerce/bagWidget';
import { OrderActionCommand } from '@/commerce/orderCommand';
import { followOrders } from '@/commerce/orderedBags';
import { OrderService } from '@/commerce/orderService';
import { createPolicyEngine } from '@/commerce/policyEngine';
import { configureForBag } from '@/commerce/productConfigurator';
import { createBagService, createOfferIntegration, createOpenOrders } from '@/commerce/services';
import { ShopActionCommand } from '@/commerce/shopCommand';
import { ProductWidget, ShopWidget } from '@/commerce/shopWidgets';
import { closeBag, showBag } from '@/commerce/showBag';
import { getPartyServices } from '@/core/services';
import type { Area } from './area';

export const commerce = {
  services: {
    policyEngine: (services) => createPolicyEngine(services.cardMasterRepository, services.eventEmitter),
    bagService: (services) => createBagService(services),
    orderService: (services) => new OrderService(services),
    openOrders: (services) => createOpenOrders(services),
    offerIntegrationService: (services) => createOfferIntegration(services),
    productConfigurator: () => ({ configure: (item, bag) => configureForBag(item, bag) }),
  },
  begin: {
    beforeScreens: ({ routerService }) =>
      routerService.registerOverlay('BagScreen', (request) => showBag(request), closeBag),
    settled: ({ offerIntegrationService }) => offerIntegrationService.pollPaymentStatus(),
    synced: (services) => followOrders(services),
  },
  commands: {
    bag: () => new BagActionCommand(getPartyServices),
    order: () => new OrderActionCommand(getPartyServices),
    shop: () => new ShopActionCommand(getPartyServices),
  },
  widgets: { bag: () => BagWidget, product: () => ProductWidget, shop: () => ShopWidget },
} satisfies Area;
