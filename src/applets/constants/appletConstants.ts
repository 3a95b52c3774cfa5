/** What a page learns of its surroundings before it shows anything. */

import { library, NAMESPACE } from '@/core/i18n/library';
import { globalI18nManager } from '@/core/i18n/manager';
import { getCountry } from '@/core/locale/locale';
import { themeStorage } from '@/core/storage/stores';
import { getField, getText, isObject, type PlainObject } from '@/core/util/objects';
import { fonts } from '@/platform/fonts';
import type { NfcStatus } from '@/settings/capabilities/nfcStatus';
import type { ColorMode } from '@/shared/ui/theme/colors';
import { THEMES } from '@/shared/ui/theme/theme';
import { getAppletStorageRoot } from '../files/paths';
import { buildAppletDeviceConstants, type PageLayout } from './deviceConstants';

const FONT_CSS = `@font-face { font-family: "tesvo"; src: url("${fonts.pagePath}tesvo.ttf") format("truetype"); }
.tesvo { font-family: "tesvo"; font-style: normal; font-weight: normal; line-height: 1; speak: never; }`;

interface AppletConstantsInput {
  readonly widgetKey: string;
  /** Names the folders of the page's files. */
  readonly appletKey?: string;
  readonly widgetParam: PlainObject;
  readonly personId: string;
  readonly layout?: PageLayout;
  readonly nfc?: NfcStatus;
}

/** The person signs in at the brand with these; a page could do so as anybody. */
function withoutSignOnSecrets({ sso, ...param }: PlainObject): PlainObject {
  if (!isObject(sso)) return param;
  const { credentials: _credentials, ...open } = sso;
  return { ...param, sso: open };
}

/** The app's own, whatever the phone's is. */
export const getAppScheme = (): ColorMode => (themeStorage.getString('themeMode') === 'light' ? 'light' : 'dark');

function buildTheme() {
  const scheme = getAppScheme();
  const { primary, semantic, background, text } = THEMES[scheme].colors;
  const { info, success, warning, error } = semantic;
  return {
    scheme,
    colors: {
      primary: primary.main,
      secondary: info.main,
      success: success.main,
      warning: warning.main,
      error: error.main,
      background: background.primary,
      text: text.primary,
    },
  };
}

function buildTexts(language: string) {
  const table: unknown = library.getResourceBundle(language, NAMESPACE);
  if (!isObject(table)) return { button: {}, error: {} };
  const button = { ...getField(table, 'buttons', 'object'), viewCard: getText(table, 'card.view') ?? '' };
  return { button, error: getField(table, 'err', 'object') ?? {} };
}

export function buildAppletConstants(input: AppletConstantsInput) {
  const { widgetKey, appletKey = widgetKey, personId, layout, nfc } = input;
  const LANGUAGE = globalI18nManager.getCurrentLanguage();
  const DEVICE = buildAppletDeviceConstants(layout, nfc);
  const root = getAppletStorageRoot();
  const param = withoutSignOnSecrets(input.widgetParam);
  const content = { id: widgetKey, param, viewport: DEVICE.WIDTH, language: LANGUAGE };
  return {
    DEVICE,
    PATH: {
      BASE: `${root}/applets/${appletKey}/html/${LANGUAGE}`,
      RSRC: `${root}/applets/${appletKey}/resources/${LANGUAGE}/`,
      SHARED: { RSRC: `${root}/shared/` },
    },
    LANGUAGE,
    COUNTRY: getCountry(),
    PERSON: { id: personId },
    WIDGET: { key: widgetKey, ...content },
    CONTENT: content,
    FONTCSS: FONT_CSS,
    FONTPATH: fonts.pagePath,
    THEME: buildTheme(),
    I18N: buildTexts(LANGUAGE),
  };
}
