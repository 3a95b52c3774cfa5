import { type Dispatch, useEffect, useMemo } from 'react';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import type { CardDetailAction, CardDetailState } from './machine/state';
import { type CardScreen, useWidgetRequests } from './machine/useWidgetRequests';
import { type CardWidgetGroups, useCardWidgets } from './useCardWidgets';

/** Widgets that take longer appear by themselves; the way back must not wait for them. */
const WITHIN_MS = 500;

interface ScreenWidgets extends CardScreen {
  readonly card: Stored<Card> | null;
  readonly cardMaster: Stored<CardMaster> | null;
  readonly morph: CardDetailState['morph'];
  readonly dispatch: Dispatch<CardDetailAction>;
}

interface ShownWidgets extends CardWidgetGroups {
  /** For each touch of the screen: a widget that comes late must not open over what the person does now. */
  readonly onTouch: () => void;
}

/** The card's widgets, of which one may be wanted at once. */
export function useScreenWidgets({ card, cardMaster, morph, dispatch, ...shown }: ScreenWidgets): ShownWidgets {
  const { hasLanded } = morph;
  const mayOpen = morph.kind === 'idle';
  const groups = useCardWidgets(card, cardMaster);
  const { topWidgets, bottomWidgets, isLoading } = groups;
  const widgets = useMemo(
    () => (isLoading || !mayOpen ? null : [...topWidgets, ...bottomWidgets]),
    [isLoading, mayOpen, topWidgets, bottomWidgets],
  );
  const onTouch = useWidgetRequests(shown, widgets);
  useEffect(() => {
    if (!hasLanded) return undefined;
    const timer = setTimeout(() => dispatch({ type: 'WIDGETS_READY' }), isLoading ? WITHIN_MS : 0);
    return () => clearTimeout(timer);
  }, [hasLanded, isLoading, dispatch]);
  return { ...groups, onTouch };
}
