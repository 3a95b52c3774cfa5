/** Lets synchronisation keep the applets' files in step with the cards that it writes. */
import { appletEnvelopeFromDefinition } from '@/applets/appletEnvelope';
import { appletStorage } from '@/applets/files/activeApplets';
import type { PartyServices } from '@/core/services';
import { setAppletLibrary } from '@/remote/sync/models/applets';
import { mergeWidgetTemplate } from '@/widgets/definitions/merge';

export function connectAppletLibrary(services: Pick<PartyServices, 'appletResourceService'>): () => void {
  setAppletLibrary({
    mergeWidgetTemplate: (key, widget) => mergeWidgetTemplate(key, widget),
    isActive: appletStorage.isActive,
    recomputeActive: () => services.appletResourceService.recomputeActive(),
    fetchResources: (entries) =>
      services.appletResourceService.fetchResources(
        entries.map(({ key, applet }) => ({ key, applet: applet && appletEnvelopeFromDefinition(applet) })),
      ),
  });
  return () => setAppletLibrary(null);
}
