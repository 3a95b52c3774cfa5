/** What widgets ask of the signed-in mode's services. A class that needs more says so beside itself. */
import type { EventBus } from '@/core/events/bus';
import type { PermissionFeature } from '@/core/permissions/vocabulary';

export interface WidgetServices {
  eventEmitter: EventBus;
  /** Prompts the person where needed. */
  permissionRepository: { requestPermission(feature: PermissionFeature): Promise<boolean> };
  cardService: {
    /** Whether the person has a card of these programs that can be used today. */
    hasMembership(masterIds: readonly string[], personId: string): Promise<boolean>;
  };
}
