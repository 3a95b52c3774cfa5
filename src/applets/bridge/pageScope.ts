import type { Asker } from '@/actions/asker';
import type { PlainObject } from '@/core/util/objects';
import type { WidgetContext } from '@/widgets/types';
import type { PageLayout } from '../constants/deviceConstants';
import type { BridgeServices } from './services';

/** The page's web view, as far as the bridge needs it. */
export interface PageView {
  runScript(code: string): void;
  reload(): void;
  stopLoading(): void;
}

/** What the answers to a page are made from. */
export interface PageScope {
  readonly services: BridgeServices;
  readonly instanceId: string;
  readonly widgetId: string;
  readonly widgetKey: string;
  /** Its files lie under this key. */
  readonly appletKey: string;
  readonly widgetParam: PlainObject;
  readonly widgetData: PlainObject;
  readonly hasBag: boolean;
  /** Who has opened the page. */
  readonly asker?: Asker;
  readonly context: WidgetContext | null;
  readonly layout: PageLayout | undefined;
  readonly view: PageView | null;
  isOpen(): boolean;
  tell(name: string, data: unknown): void;
  /** On the widget, until it has another one. */
  showBadge(badge: unknown): void;
  close(): void;
}
