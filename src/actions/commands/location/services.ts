import type { PermissionFeature } from '@/core/permissions/vocabulary';
import type { PartyServices } from '@/core/services';
import type { Permission } from '@/data/records/device/permission';
import type { Place } from '@/data/records/places/place';
import type { LocationService } from '@/location/locationService';
import type { ProviderRegistryManager } from '@/location/providers/registry/registryManager';
import type { SpotSessionManager } from '@/location/spots/sessions';
import type { CommandServices } from '../../command/services';

export interface LocationCommandServices extends CommandServices {
  locationService: LocationService;
  registryManager: ProviderRegistryManager;
  spotSessionManager: Pick<
    SpotSessionManager,
    'checkIn' | 'checkOut' | 'getActiveSession' | 'getActiveSessionsByCard' | 'getShiftSession'
  >;
  placeListService: Pick<PartyServices['placeListService'], 'getPlacesForCard'>;
  permissionRepository: { checkPermission(feature: PermissionFeature): Promise<Pick<Permission, 'status'>> };
  placeRepository: CommandServices['placeRepository'] & { find(): Promise<readonly Place[]> };
}
