import { appletEnvelopeFromDefinition } from '@/applets/appletEnvelope';
import { appletStorage } from '@/applets/files/activeApplets';
import { AppletResourceService } from '@/applets/files/appletResources';
import { AppletScreen } from '@/applets/screen/AppletScreen';
import { handleBottomModal } from '@/applets/sheet/showAppletSheet';
import { AppletWidget } from '@/applets/widgets/appletWidget';
import { ShopifyWidget } from '@/applets/widgets/shopifyWidget';
import { WebWidget } from '@/applets/widgets/webWidget';
import type { PartyServices } from '@/core/services';
import { files } from '@/platform/files';
import { setAppletLibrary } from '@/remote/sync/models/applets';
import { downloadFile, fileExists, removeDirectory } from '@/remote/transfer/fileOperations';
import { mergeWidgetTemplate } from '@/widgets/definitions/merge';
import { widgetScreen } from '../../navigation/screenOptions';
import type { Area } from './area';

/** Lets synchronisation keep the applets' files in step with the cards that it writes. */
function connectLibrary({ appletResourceService }: PartyServices): () => void {
  setAppletLibrary({
    mergeWidgetTemplate: (key, widget) => mergeWidgetTemplate(key, widget),
    isActive: appletStorage.isActive,
    recomputeActive: () => appletResourceService.recomputeActive(),
    fetchResources: (entries) =>
      appletResourceService.fetchResources(
        entries.map(({ key, applet }) => ({ key, applet: applet && appletEnvelopeFromDefinition(applet) })),
      ),
  });
  return () => setAppletLibrary(null);
}

export const applets = {
  services: {
    appletResourceService: (services) =>
      new AppletResourceService(
        { exists: fileExists, download: downloadFile, removeDirectory, move: files.move, list: files.list },
        services,
      ),
  },
  begin: { beforeScreens: connectLibrary },
  widgets: { applet: () => AppletWidget, shopify: () => ShopifyWidget, web: () => WebWidget },
  modals: { bottom: (request) => handleBottomModal(request) },
  routes: {
    AppletScreen: {
      screen: () => AppletScreen,
      options: (look) =>
        widgetScreen(look, ({ options }) => {
          const isHeadless = options?.headless === true;
          return {
            presentation: isHeadless ? 'transparentModal' : 'card',
            animation: isHeadless ? 'none' : 'slide_from_bottom',
            gestureEnabled: !isHeadless,
            fullScreenGestureEnabled: false,
            backgroundColor: isHeadless ? 'transparent' : look.theme.colors.background.primary,
          };
        }),
    },
  },
} satisfies Area;
