import { useCallback, useEffect, useState } from 'react';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { useRecords } from '@/data/hooks/recordHooks';
import type { UserSettings } from '@/data/records/person/userSettings';
import { USER_SETTINGS_CONSTANTS } from '@/settings/user/userSettingsRepository';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const VIEWS = Object.values(USER_SETTINGS_CONSTANTS.CARD_VIEWS);
/** How the wallet lists its cards. */
export type CardViewMode = (typeof VIEWS)[number];

const log = logger('useCardViewModePersistence');

const isViewMode = (text: string | null | undefined): text is CardViewMode => VIEWS.some((view) => view === text);

/** As the wallet shows it now, for whoever is no component. */
let current: CardViewMode = 'big';
export const getCurrentViewMode = (): CardViewMode => current;

/**
 * The person's choice, kept with the settings that follow them to their other phones. Beside a small card a narrow
 * window would have no room for its name.
 */
export function useCardViewModePersistence(
  initialMode: CardViewMode = 'big',
): readonly [CardViewMode, (mode: CardViewMode) => void] {
  const settings = useRecords<UserSettings>('UserSettings')[0];
  const settingsId = settings?.id;
  const stored = settings?.card?.view;
  const [chosen, setMode] = useState(isViewMode(stored) ? stored : initialMode);
  const mode = useTheme().isNarrow ? 'big' : chosen;

  // Taken over only when it changes: until a new choice is stored, the old one stands there.
  const [seen, setSeen] = useState(stored);
  if (stored !== seen) {
    setSeen(stored);
    if (isViewMode(stored)) setMode(stored);
  }

  useEffect(() => {
    current = mode;
  }, [mode]);

  const choose = useCallback(
    (next: CardViewMode) => {
      setMode(next);
      if (!settingsId) return;
      getPartyServices()
        .userSettingsRepository.updateCardView(settingsId, next)
        .catch((cause: unknown) => log.warn('The view of the cards was not stored', { view: next }, cause));
    },
    [settingsId],
  );
  return [mode, choose];
}
