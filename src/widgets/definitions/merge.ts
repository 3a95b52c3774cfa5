/**
 * Three layers say what a widget is: the app's template of its kind, the card master, and a few fields
 * of the card itself. All of them are data as the server sends it; `readDefinition` checks the result.
 */
import { isObject, mergeObject, type PlainObject } from '@/core/util/objects';
import { isTranslationKey } from './labels';
import { getWidgetTemplate } from './templates';

/** Stored records name every field, the empty ones as null. */
const withoutNulls = (value: PlainObject): PlainObject =>
  Object.fromEntries(Object.entries(value).filter(([, field]) => field !== null && field !== undefined));

const objectOr = (value: unknown, otherwise: PlainObject = {}): PlainObject => (isObject(value) ? value : otherwise);

/** The card master's widgets with what the card says of them. */
export function mergeCardWidgets(ofMaster: readonly PlainObject[], ofCard: readonly PlainObject[]): PlainObject[] {
  const entries = new Map(ofCard.map((entry) => [entry.key, withoutNulls(entry)]));
  return ofMaster.map((widget) => {
    const entry = widget.key ? entries.get(widget.key) : undefined;
    if (!entry) return widget;
    const { startTime = widget.startTime, endTime = widget.endTime, visible = widget.visible } = entry;
    const param = isObject(entry.param) ? { ...objectOr(widget.param), ...entry.param } : widget.param;
    return { ...widget, startTime, endTime, visible, param };
  });
}

/** Members of `data` join, too: a brand changes one default without repeating the others. */
function mergeParam(below: unknown, above: unknown): PlainObject {
  const [base, own] = [objectOr(below), objectOr(above)];
  const data = isObject(base.data) && isObject(own.data) ? { data: { ...base.data, ...own.data } } : {};
  const merged: PlainObject = { ...base, ...own, ...data };
  // A list without kinds names none.
  const isEmpty = Array.isArray(merged.kinds) && merged.kinds.length === 0;
  return isEmpty ? { ...merged, kinds: base.kinds } : merged;
}

interface WhereItRuns {
  readonly country: string;
  /** "android" or "ios". */
  readonly platform: string;
}

/** The widget laid over the template of its kind, and over that what it says of this country and this system. */
export function mergeWidgetTemplate(key: string, widget: PlainObject, where?: WhereItRuns): PlainObject {
  const own = withoutNulls(widget);
  const template = getWidgetTemplate(own.kind, key);
  // A plain label would be English everywhere.
  const keepsLabel = Boolean(template?.label) && !isTranslationKey(own.label);
  const merged: PlainObject = {
    enabled: true,
    visible: true,
    ...template,
    ...own,
    ...(keepsLabel && { label: template?.label }),
    param: mergeParam(template?.param, own.param),
  };
  const special = where ? [objectOr(merged.roaming)[where.country], objectOr(merged.platform)[where.platform]] : [];
  return special.filter(isObject).reduce<PlainObject>((all, part) => mergeObject(all, part), merged);
}

/** All widgets of a program or of a card. */
export const mergeWidgetTemplates = (widgets: readonly PlainObject[], where?: WhereItRuns): PlainObject[] =>
  widgets.map((widget) => mergeWidgetTemplate(String(widget.key ?? ''), widget, where));
