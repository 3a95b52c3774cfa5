/** Applets that devices keep a copy of: published in versions, of which only the latest is served. */
import { getText, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Records } from '../records';
import { appletHtml } from '../world/applets';
import { BRANDS } from '../world/brands';
import type { Brand } from '../world/brands/brand';
import { menuOf } from '../world/products';
import { webPage } from './webPage';

const visitPage = ({ color, darkColor }: Brand) => ['thanks', { color, darkColor }] as const;

const PAGES: Readonly<Record<string, readonly [page: string, values: PlainObject]>> = {
  'morrowbean-counter': ['order', {}],
  'umaroku-lunch': ['lunch', { menu: JSON.stringify(menuOf('umaroku')) }],
  'needlegroove-crates': ['records', { menu: JSON.stringify(menuOf('needlegroove')) }],
  'ostrella-visit': visitPage(BRANDS.ostrella),
  'kettlewren-visit': visitPage(BRANDS.kettlewren),
};

const widgetsOf = ({ widgets }: PlainObject): PlainObject[] => objectsIn(widgets);
const uses = (key: string) => (widget: PlainObject) => getText(widget, 'applet.key') === key;

const currentVersion = (records: Records, key: string): string | undefined => {
  const widgets = records.all('cardmaster').flatMap(({ row }) => widgetsOf(row));
  return getText(widgets.find(uses(key)), 'applet.version');
};

export function appletPage(records: Records, key: string, version: string): string | null {
  const [page, values] = (Object.hasOwn(PAGES, key) && PAGES[key]) || [];
  return page && currentVersion(records, key) === version ? webPage(page, { ...values, version }) : null;
}

/** The next version takes the place of the last one, whose files are gone from now on. */
export function publishApplet(records: Records, key: string): void {
  const version = String(Number(currentVersion(records, key)) + 1);
  const renewed = (widget: PlainObject) => {
    if (!uses(key)(widget) || !isObject(widget.applet)) return widget;
    const body = { ...(isObject(widget.applet.body) ? widget.applet.body : {}), html: appletHtml(key, version) };
    return { ...widget, applet: { ...widget.applet, version, body } };
  };
  for (const { row, owner } of records.all('cardmaster').filter(({ row }) => widgetsOf(row).some(uses(key)))) {
    records.put({ id: row.id, _model: 'cardmaster', widgets: widgetsOf(row).map(renewed) }, owner);
  }
}
