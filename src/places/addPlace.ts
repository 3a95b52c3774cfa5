import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';
import { PermissionDialog } from '@/shared/ui/dialogs/PermissionDialog';

/** Opens the editor for a place of the person's own, which begins where the phone is: that has to be allowed first. */
export async function addPlace(params: { readonly cardId: string; readonly placeCategory?: string }): Promise<void> {
  const isAllowed =
    (await checkLocationPermission()) ||
    (await PermissionDialog.show(PermissionFeature.LOCATION, { dismissable: true })).granted;
  if (isAllowed) globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, { route: 'PlaceEdit', params }, 'addPlace');
}
