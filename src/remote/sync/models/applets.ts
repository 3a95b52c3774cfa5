/**
 * Brings the files of applets in step with the cards and card masters that a synchronisation has
 * written. The applets live on a higher floor, which registers what is asked of it here.
 */
import { logger } from '@/core/log/logger';
import { filledText, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Row } from '@/data/records/base/rows';
import { inBackground } from '../engine/pacing';
import type { SyncReply } from '../engine/transport';

/** Brands name their applets without knowing each other's: what is kept of one goes by its program, too. */
export const appletKeyIn = (programId: unknown, key: string): string => `${programId}/${key}`;

/** An applet as its files are downloaded by. */
interface SyncedApplet {
  key: string;
  version: unknown;
  body: PlainObject;
}

/** A widget's applet; null when the widget has none any more, or one without a page. */
interface AppletEntry {
  key: string;
  applet: SyncedApplet | null;
}

export interface AppletLibrary {
  /** The widget laid over the built-in template of its key. */
  mergeWidgetTemplate(key: string, widget: PlainObject): PlainObject;
  /** Whether a card of the person uses the applet. */
  isActive(appletKey: string): boolean;
  /** Finds out anew which applets are used, and removes the files of the others. */
  recomputeActive(): Promise<unknown>;
  fetchResources(entries: readonly AppletEntry[]): Promise<unknown>;
}

const log = logger('ModelSyncConfigurations');

let library: AppletLibrary | null = null;

export function setAppletLibrary(next: AppletLibrary | null): void {
  library = next;
}

function readApplet(applet: unknown, programId: unknown): SyncedApplet | null {
  if (!isObject(applet) || !isObject(applet.body)) return null;
  const key = filledText(applet.key);
  const { version, html, uri, resources } = applet.body;
  const page = { version, html: filledText(html), uri: filledText(uri), resources };
  return key && (page.html || page.uri)
    ? { key: appletKeyIn(programId, key), version: applet.version, body: page }
    : null;
}

export function extractAppletWidgetsFromSyncResponse(
  { objects }: Pick<SyncReply, 'objects'>,
  templates: Pick<AppletLibrary, 'mergeWidgetTemplate'>,
): AppletEntry[] {
  const widgetsOf = ({ id, widgets }: Row) => objectsIn(widgets).map((widget) => ({ programId: id, widget }));
  return objects.flatMap(widgetsOf).flatMap(({ programId, widget }) => {
    const ownKey = filledText(widget.key);
    if (widget.kind !== 'applet' || !ownKey) return [];
    const merged = templates.mergeWidgetTemplate(ownKey, widget);
    const key = filledText(merged.key);
    const applet = widget.applet === null ? null : readApplet(merged.applet, programId);
    // What names an applet that cannot be loaded counts as removed.
    return key && (applet || 'applet' in widget) ? [{ key, applet }] : [];
  });
}

export function handleCardAppletRefresh({ objects }: SyncReply): void {
  if (objects.length > 0) inBackground(async () => library?.recomputeActive());
}

/** What fails to load is tried again when the applet is opened. */
export function handleCardMasterAppletRefresh(reply: SyncReply): void {
  const applets = library;
  if (!applets) return;
  const entries = extractAppletWidgetsFromSyncResponse(reply, applets);
  if (entries.length === 0) return;
  const keys = entries.map(({ key }) => key);
  log.debug('[applet] CardMaster.afterSync fired', { cardMasters: reply.objects.length, applets: keys.length, keys });
  inBackground(async () => {
    await applets.recomputeActive();
    const wanted = entries.filter(({ applet }) => !applet || applets.isActive(applet.key));
    if (wanted.length > 0) await applets.fetchResources(wanted);
  });
}
