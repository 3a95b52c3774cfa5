/** What widgets ask of the signed-in mode's services. A class that needs more says so beside itself. */
import type { EventBus } from '@/core/events/bus';
import type { PermissionFeature } from '@/core/permissions/vocabulary';

export interface WidgetServices {
  eventEmitter: EventBus;
  /** Prompts the person where needed. */
  permissionRepository: { requestPermission(feature: PermissionFeature): Promise<boolean> };
  cardRepository: {
    /** Cards of these programs that can be used today. */
    findEffectiveCards(masterIds: readonly string[], personId?: string): Promise<readonly unknown[]>;
  };
}
