/** Routes are led to by links, pushes and pages, too: what they bring is read, never trusted. */
import { getField, getText, isObject } from '@/core/util/objects';
import type { Frame } from '@/shared/ui/motion/useTouchFeedback';

const SIDES = ['x', 'y', 'width', 'height'] as const;

function readFrame(value: unknown): Frame | undefined {
  if (!isObject(value)) return undefined;
  const [x, y, width, height] = SIDES.map((side) => getField(value, side, 'number'));
  return x !== undefined && y !== undefined && width && height ? { x, y, width, height } : undefined;
}

export const readMessageParams = (params?: object) => ({
  messageId: getText(params, 'messageId') || getText(params, 'entityId') || '',
  sourceFrame: readFrame(getField(params, 'sourceFrame', 'object')),
  widgetKey: getText(params, 'widgetKey') || 'message',
  testMode: getField(params, 'testMode', 'flag') === true,
  ground: (mode: 'light' | 'dark') => getText(params, `style.${mode}.background`),
});

export function readListParams(params?: object) {
  const kinds = (getField(params, 'kinds', 'list') ?? []).filter((kind) => typeof kind === 'string');
  return {
    cardId: getText(params, 'cardId') || undefined,
    kinds,
    title: getText(params, 'title') || undefined,
    widgetKey: getText(params, 'widgetKey') || 'message',
    testMode: getField(params, 'testMode', 'flag') === true,
  };
}
