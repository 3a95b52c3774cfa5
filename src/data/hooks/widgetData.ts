import { type WidgetData, WidgetDataInstance } from '@/data/records/cards/widgetData';
import type { Results } from '@/platform/database/types';
import { useInstances, useRecords, useRecordsOfCards } from './recordHooks';

export function useWidgetDataList(query?: string): Results<WidgetData> {
  return useRecords<WidgetData>('WidgetData', query);
}

/** Deleted records included. */
export function useWidgetDataListForCards(
  cardIds: readonly string[],
  keyPaths?: readonly string[],
): Results<WidgetData> {
  return useRecordsOfCards<WidgetData>('WidgetData', cardIds, { keyPaths });
}

export function useWidgetDataByCard(cardId: string): Results<WidgetData> {
  return useRecordsOfCards<WidgetData>('WidgetData', [cardId], { condition: 'deletedAt == null' });
}

export function useWidgetDataInstancesByCard(cardId: string): WidgetDataInstance[] {
  return useInstances(useWidgetDataByCard(cardId), WidgetDataInstance);
}
