import type { CommandServices } from '@/actions/command/services';
import type { Card } from '@/data/records/cards/card';
import type { SpotSessionManager } from '@/location/spots/sessions';
import type { RemoteService } from '@/remote/service';
import type { BagService } from '@/shared/bag/bagService';

export interface BagCommandServices extends CommandServices {
  bagService: BagService;
  cardRepository: CommandServices['cardRepository'] & {
    findEffectiveCardByMerchantId(merchantId: string): Promise<Card | null>;
  };
  spotSessionManager: CommandServices['spotSessionManager'] & Pick<SpotSessionManager, 'checkIn'>;
  remoteService: Pick<RemoteService, 'call'>;
}
