/** Shows a brand's page in a bottom sheet, for a widget or for an action that waits for its answer. */

import { View } from 'react-native';
import type { Asker } from '@/actions/asker';
import { logger } from '@/core/log/logger';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { isRemoteUrl } from '@/core/util/url';
import { addressOf } from '@/platform/address';
import { readPageSettings } from '@/shared/ui/browser/pageSettings';
import { showBrowser } from '@/shared/ui/browser/showBrowser';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { NOT_SHOWN } from '@/shared/ui/modals/modalTypes';
import type { SnapPoint } from '@/shared/ui/modals/types';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { applyOpacity, type ColorMode, getContrastColor, isTransparent } from '@/shared/ui/theme/colors';
import { readStyle } from '@/shared/ui/theme/givenStyle';
import { getAppScheme } from '../constants/appletConstants';
import type { AppletSource } from '../page/AppletWebView';
import { ensurePageRuntime } from '../page/pageRuntime';
import { AppletBottomModal } from './AppletBottomModal';
import { readSheetSettings } from './sheetSettings';
import { APPLET_BOTTOM_MODAL_INITIAL_SNAP } from './sheetSizes';

const log = logger('handleBottomModal');
const PAPER = '#ffffff';
const HANDLE_OPACITY = 0.6;
/** Of the window's height, in percent. */
const LEAST_SHARE = 25;

interface AppletSheetRequest extends Spoken {
  readonly applet?: unknown;
  /** Given by a widget, whose page may be kept on the phone. */
  readonly appletSource?: AppletSource;
  readonly onRetry?: () => Promise<AppletSource>;
  readonly widgetId?: string;
  /** Without it the page is just a page. */
  readonly cardId?: string;
  /** Named by a code or a link, and not of the brand's site: a sheet of the card's would pass it off as the brand's. */
  readonly isAnybodys?: boolean;
  /** Who has named the page. */
  readonly asker?: Asker;
  readonly masterId?: string;
  readonly theme?: ColorMode;
  readonly options?: unknown;
  readonly onResult?: (result: { readonly data?: unknown; readonly dismissed: boolean } | typeof NOT_SHOWN) => void;
}

declare module '@/shared/ui/modals/modalTypes' {
  interface ModalRequests {
    bottom: AppletSheetRequest;
  }
}

/** Actions come from pages, too: they name addresses of the network only. */
function sourceOf(applet: PlainObject): AppletSource {
  const address = getText(applet, 'uri') || getText(applet, 'html') || '';
  return { uri: isRemoteUrl(address) ? address : 'about:blank' };
}

function backgroundOf(options: PlainObject, scheme: ColorMode): string {
  const given = [getText(options, 'backgroundStyle.backgroundColor'), getText(options, 'backgroundColor')];
  return given.find(Boolean) || getText(options, `style.${scheme}.background`) || PAPER;
}

/** None so low that nobody sees the sheet: nothing behind it could be pressed. */
function readSnapPoints(options: PlainObject): readonly SnapPoint[] | undefined {
  const points = getField(options, 'snapPoints', 'list')?.flatMap((point): SnapPoint[] => {
    if (typeof point === 'number') return [Math.max(point, APPLET_BOTTOM_MODAL_INITIAL_SNAP)];
    const share = typeof point === 'string' ? Number.parseFloat(point) : Number.NaN;
    return Number.isNaN(share) ? [] : [`${Math.max(share, LEAST_SHARE)}%`];
  });
  return points?.length ? points : undefined;
}

export async function handleBottomModal(request: AppletSheetRequest): Promise<void> {
  const { applet, widgetId, cardId, asker, masterId, speaker, theme, appletSource, onRetry, onResult } = request;
  if (!isObject(applet) || !widgetId) {
    log.warn('Bottom modal missing required fields (applet, widgetId)');
    return onResult?.(NOT_SHOWN);
  }
  if (request.isAnybodys) {
    await showBrowser({ url: addressOf(sourceOf(applet).uri), namedBy: 'anybody' });
    return onResult?.({ dismissed: true });
  }
  const options = isObject(request.options) ? request.options : {};
  const flag = (name: string, otherwise: boolean) => getField(options, name, 'flag') ?? otherwise;
  const backgroundColor = backgroundOf(options, theme ?? getAppScheme());
  const handleColor = applyOpacity(
    getContrastColor(isTransparent(backgroundColor) ? PAPER : backgroundColor),
    HANDLE_OPACITY,
  );
  // Whoever speaks leaves people the way out.
  const hideHandle = !speaker && flag('hideHandle', false);
  const snapPoints = readSnapPoints(options);
  const edges = {
    edgeToEdgeTop: !speaker && flag('edgeToEdgeTop', false),
    edgeToEdgeBottom: flag('edgeToEdgeBottom', true),
  };

  const widgetKey = getText(applet, 'id') || 'applet';
  const endRuntime = await ensurePageRuntime({
    widgetId,
    cardId,
    asker,
    widgetKey,
    widgetParam: getField(applet, 'param', 'object'),
  });
  let answer: unknown;
  let resize: ((snapPoints: readonly SnapPoint[]) => void) | undefined;
  try {
    await ModalManager.showBottomSheet({
      component: AppletBottomModal,
      props: {
        widgetId,
        source: appletSource ?? sourceOf(applet),
        title: getText(applet, 'param.title'),
        settings: readPageSettings(options.webviewProps),
        ...edges,
        hideHandle,
        containerStyle: speaker ? undefined : readStyle(options.containerStyle),
        onRetry,
        onAnswer: (result) => {
          answer = result;
        },
        onResize: snapPoints ? undefined : (height) => resize?.([height]),
      },
      masterId,
      speaker,
      dedupeKey: widgetId,
      dnd: true,
      snapPoints: snapPoints ?? [APPLET_BOTTOM_MODAL_INITIAL_SNAP],
      onSnapPointsReady: (replace) => {
        resize = replace;
      },
      // What the page takes now would be a place of its own, at which the sheet stays when the page asks for more.
      enableDynamicSizing: false,
      enablePanDownToClose: Boolean(speaker) || flag('enablePanDownToClose', true),
      backdropPressBehavior: options.backdropPressBehavior === 'close' ? 'close' : 'none',
      liftOnKeyboard: true,
      ...edges,
      hideHandle,
      ...(!speaker && !isTransparent(backgroundColor) && { handleIndicatorStyle: { backgroundColor: handleColor } }),
      backgroundStyle: { ...(!speaker && readStyle(options.backgroundStyle)), backgroundColor },
      contentWrapper: View,
      ...readSheetSettings(options.modalProps, speaker),
      onClose: () => {
        endRuntime();
        onResult?.({ data: answer, dismissed: !answer });
      },
    });
  } catch (cause) {
    endRuntime();
    throw cause;
  }
}
