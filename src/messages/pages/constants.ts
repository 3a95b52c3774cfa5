import { initialWindowMetrics } from 'react-native-safe-area-context';
import { buildAppletConstants } from '@/applets/constants/appletConstants';
import type { PageLayout } from '@/applets/constants/deviceConstants';
import { getPartyServices } from '@/core/services';
import { getText } from '@/core/util/objects';
import { getWindowSize } from '@/platform/windowSize';
import type { PageSource } from './pageSource';
import type { PageConstants } from './template';

/** Pages are drawn for this width and grow with the screen, up to the width of a large tablet. */
const DESIGN_WIDTH = 320;
const WIDEST = 900;

/** Where a page will be shown. */
export interface PageFrame {
  readonly width: number;
  readonly insets: NonNullable<PageLayout['insets']>;
}

/** The whole screen. A page can be made before there is a screen that knows its edges. */
export function wholeScreen(edges = initialWindowMetrics?.insets): PageFrame {
  const { top, bottom, left, right } = edges ?? { top: 0, bottom: 0, left: 0, right: 0 };
  return { width: getWindowSize().width, insets: { top, bottom, left, right } };
}

export const sharedFolder = '../../../shared/resources/';
export const fileFolderOf = ({ part, language }: Pick<PageSource, 'part' | 'language'>): string =>
  `../../resources/${part}/${language ? `${language}/` : ''}`;

/** What a message's page learns of its surroundings, its message and the person. */
export function buildMessageConstants(
  source: PageSource,
  { width, insets }: PageFrame,
  cardMasterId?: string | null,
): PageConstants {
  const { messageId, templateId, cardId, part, language, param, personalize, localStates } = source;
  const key = `message-${part}-${messageId}`;
  const isWhole = part === 'body';
  const { DEVICE, WIDGET, ...surroundings } = buildAppletConstants({
    widgetKey: key,
    widgetParam: {},
    personId: getPartyServices().personService.getPersonId(),
    layout: { edgeToEdgeTop: isWhole, edgeToEdgeBottom: isWhole, insets },
  });
  const PAGE_WIDTH = isWhole ? Math.min(width, WIDEST) : width;
  return {
    ...surroundings,
    DEVICE,
    WIDGET: { ...WIDGET, id: key },
    PATH: { BASE: './', RSRC: fileFolderOf(source), SHARED: { RSRC: sharedFolder } },
    LANGUAGE: language,
    CARD: cardId ? { id: cardId } : undefined,
    CARDMASTER: cardMasterId ? { id: cardMasterId } : undefined,
    CONTENT: { id: messageId, templateId, viewport: Math.round(DEVICE.WIDTH), language, param },
    DATA: { personalize, localStates },
    PAGE_WIDTH,
    PAGE_SCALE: PAGE_WIDTH / DESIGN_WIDTH,
    PAGE_TOP: 0,
    BODY_STYLE: getText(param, 'styles.css') ?? '',
  };
}
