import { BagActionCommand } from '@/commerce/bagCommand';
import { BagWidget } from '@/commerce/bagWidget';
import { ProductWidget, ShopWidget } from '@/commerce/shopWidgets';
import { getPartyServices } from '@/core/services';
import type { Area } from './area';
import { bagService, productConfigurator } from './coming/commerce';
import { ComingCommand } from './coming/refusals';

export const commerce = {
  services: { bagService: () => bagService, productConfigurator: () => productConfigurator },
  commands: {
    bag: () => new BagActionCommand(getPartyServices),
    order: (object) => new ComingCommand(object),
    shop: (object) => new ComingCommand(object),
  },
  widgets: { bag: () => BagWidget, product: () => ProductWidget, shop: () => ShopWidget },
} satisfies Area;
