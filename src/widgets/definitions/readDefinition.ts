/** Widget definitions come from servers of every age: from here on their fields have the types they should have. */
import { parseValueToDate } from '@/core/time/dateValues';
import { getField, getText, getValue, isObject, type PlainObject, textsIn } from '@/core/util/objects';
import { readStyle } from '@/shared/ui/theme/givenStyle';
import { FONT_SIZE, type FontSizeKey } from '@/shared/ui/theme/tokens';
import type { WidgetDefinition, WidgetIcon, WidgetIconProps } from '../types';
import { hasWidgetTemplate } from './templates';

const isFontSize = (size: unknown): size is FontSizeKey => typeof size === 'string' && Object.hasOwn(FONT_SIZE, size);

function readIcon(value: unknown): WidgetIcon | undefined {
  if (!isObject(value)) return undefined;
  const size = getValue(value, 'props.size');
  const props: WidgetIconProps = {
    name: getText(value, 'props.name'),
    type: getText(value, 'props.type'),
    color: getText(value, 'props.color') || undefined,
    size: typeof size === 'number' || isFontSize(size) ? size : undefined,
    widgetDataKey: getText(value, 'props.widgetDataKey'),
    containerStyle: readStyle(getValue(value, 'props.containerStyle')),
    iconStyle: readStyle(getValue(value, 'props.iconStyle')),
    allowFontScaling: getField(value, 'props.allowFontScaling', 'flag'),
    maxFontSizeMultiplier: getField(value, 'props.maxFontSizeMultiplier', 'number'),
  };
  return { style: getText(value, 'style'), url: getText(value, 'url') || undefined, props };
}

/** Nothing for a kind that only a newer version knows. */
export function readDefinition(widget: PlainObject, cardId: string): WidgetDefinition | undefined {
  const { kind } = widget;
  const key = getText(widget, 'key') || String(kind);
  if (!hasWidgetTemplate(kind)) return undefined;
  const requires = (field: string) => getField(widget, `requires.${field}`, 'flag');
  return {
    id: `${cardId}:${getText(widget, 'id') || key}`,
    kind,
    key,
    label: getText(widget, 'label'),
    name: getText(widget, 'name'),
    globalize: getField(widget, 'globalize', 'object'),
    order: getField(widget, 'order', 'number') ?? 0,
    visible: widget.visible !== false,
    startTime: parseValueToDate(widget.startTime) ?? undefined,
    endTime: parseValueToDate(widget.endTime) ?? undefined,
    steps: textsIn(widget.steps),
    regions: textsIn(widget.regions),
    minAppVersion: getText(widget, 'minAppVersion'),
    maxAppVersion: getText(widget, 'maxAppVersion'),
    icon: readIcon(widget.icon),
    duoIcon: readIcon(widget.duoIcon),
    param: getField(widget, 'param', 'object') ?? {},
    applet: getField(widget, 'applet', 'object'),
    config: getField(widget, 'config', 'object'),
    show: getValue(widget, 'qualifiers.show'),
    requires: {
      network: requires('network') === true,
      permissions: textsIn(getValue(widget, 'requires.permissions')),
      cardMasterIds: textsIn(getValue(widget, 'requires.cardMasterIds')),
      acl: requires('acl') === true,
      activeMembership: requires('activeMembership') === true,
      checkIn: requires('checkIn'),
      clockIn: requires('clockIn'),
    },
  };
}
