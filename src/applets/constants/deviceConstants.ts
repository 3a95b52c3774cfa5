/** The phone and its screen, as pages know them. */
import { PixelRatio } from 'react-native';
import { app, HAS_GOOGLE_SERVICE, hardware, IS_ANDROID, IS_IOS, OS } from '@/core/device/deviceFacts';
import { deviceFacts } from '@/platform/device';
import { getWindowSize } from '@/platform/windowSize';
import type { NfcStatus } from '@/settings/capabilities/nfcStatus';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { SIZE, TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';

/** What lies around a page. */
export interface PageLayout {
  /** The page reaches under the status bar, or down to the edge of the screen. */
  readonly edgeToEdgeTop?: boolean;
  readonly edgeToEdgeBottom?: boolean;
  readonly pageWidth?: number;
  readonly insets?: { readonly top: number; readonly bottom: number; readonly left: number; readonly right: number };
}

/** Screens this much higher than wide have room for more. */
const LONG_SCREEN = 1.7;

const FIXED = {
  ID: hardware.id,
  NAME: hardware.name,
  BRAND: hardware.brand,
  MODEL: hardware.model,
  OS,
  IOS: IS_IOS,
  ANDROID: IS_ANDROID,
  IS_IPAD: hardware.isIPad,
  IS_SIMULATOR: hardware.isSimulator,
  OS_VERSION: deviceFacts.osVersion,
  HAS_NOTCH: hardware.hasNotch,
  IOS_DYNAMIC_ISLAND: hardware.hasDynamicIsland,
  SUPPORT_GOOGLE_GEO: HAS_GOOGLE_SERVICE,
  ENV: app.env,
};

export function buildAppletDeviceConstants(layout: PageLayout = {}, nfc: NfcStatus = 'unsupported') {
  const { width, height } = getWindowSize();
  const { top, bottom } = layout.insets ?? { top: 0, bottom: 0 };
  const WIDTH = layout.pageWidth ?? width;
  const MIN_TOP_SPACE = layout.edgeToEdgeTop ? top : 0;
  const MIN_BOTTOM_SPACE = layout.edgeToEdgeBottom ? bottom : 0;
  return {
    ...FIXED,
    PIXEL_RATIO: PixelRatio.get(),
    APP: { ID: app.id, VERSION: app.version, IS_CN: app.isCN, TEST: app.isTest },
    WIDTH,
    HEIGHT: height,
    FONT_SCALE: getFontScale(),
    STATUS_BAR_HEIGHT: top,
    NAV_BAR_HEIGHT: SIZE.headerBar,
    TAB_BAR_HEIGHT: TAB_BAR_CONSTANTS.HEIGHT,
    NOTCH_HEIGHT: hardware.hasNotch ? top : 0,
    MIN_TOP_SPACE,
    TOP_BAR_HEIGHT: MIN_TOP_SPACE + SIZE.headerBar,
    MIN_BOTTOM_SPACE,
    BOTTOM_TABS_HEIGHT: TAB_BAR_CONSTANTS.HEIGHT + MIN_BOTTOM_SPACE,
    IS_LONG_SCREEN: (height - MIN_TOP_SPACE) / WIDTH > LONG_SCREEN,
    NFC: nfc,
  };
}
