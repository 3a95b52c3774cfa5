/** Suggestions for an address that is being typed, and the whole address behind the chosen one. */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { logger } from '@/core/log/logger';
import { useDebounced } from '@/core/util/useDebounced';
import type { AddressConfig } from '@/forms/inputs/kit/inputConfigs';
import type { AddressSuggestion, PlaceDetails } from '@/location/geocoding/types';
import type { AddressSearch } from './addressSearch';
import { AddressSession } from './addressSession';
import type { ShownSuggestion } from './suggestionTexts';

const SETTLED_MS = 1000;
const log = logger('useAddressAutocomplete');

interface Progress {
  readonly suggestions: readonly ShownSuggestion[];
  readonly isLoading: boolean;
  readonly error: TranslationKey | null;
}

const IDLE: Progress = { suggestions: [], isLoading: false, error: null };

/** Keeps what went wrong in sight until the next search. */
const withoutSuggestions = (before: Progress): Progress =>
  before.suggestions.length > 0 || before.isLoading ? { ...IDLE, error: before.error } : before;

export function useAddressAutocomplete(search: AddressSearch, text: string, config?: AddressConfig, isEnabled = true) {
  const [progress, setProgress] = useState(IDLE);
  const session = useMemo(() => new AddressSession(search), [search]);
  const settled = useDebounced(text, SETTLED_MS);
  /** Stands there already: nobody asks for it. */
  const baseline = useRef(text);
  const choice = useRef<symbol | null>(null);
  const latest = useRef({ text, config });
  useEffect(() => {
    latest.current = { text, config };
  });

  useEffect(() => {
    // After a choice the typed text counts as settled for a moment longer.
    const isAsked = settled !== '' && settled === latest.current.text && settled !== baseline.current;
    if (!isEnabled || !isAsked) {
      setProgress(withoutSuggestions);
      return;
    }
    let isCurrent = true;
    const show = (next: Progress) => {
      if (isCurrent) setProgress(next);
    };
    setProgress((before) => ({ ...before, isLoading: true, error: null }));
    session.suggest(settled, latest.current.config).then(
      (suggestions) => show({ ...IDLE, suggestions }),
      (cause: unknown) => {
        log.warn('Address autocomplete error', {}, cause);
        show({ ...IDLE, error: 'address.searchFailed' });
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [isEnabled, settled, session]);

  /** Null when it failed, or when the person has gone on meanwhile: typed, cleared, chosen another one. */
  const selectSuggestion = async (suggestion: AddressSuggestion): Promise<PlaceDetails | null> => {
    const own = Symbol(suggestion.id);
    choice.current = own;
    try {
      const details = await session.resolve(suggestion, config);
      return choice.current === own ? details : null;
    } catch (cause) {
      log.error('Failed to get place details', cause);
      if (choice.current === own) setProgress((before) => ({ ...before, error: 'address.detailsFailed' }));
      return null;
    }
  };

  /** The field's text is not the person's typing, so nothing is looked up for it. */
  const markBaseline = useCallback((known: string) => {
    baseline.current = known;
  }, []);
  const dropChoice = useCallback(() => {
    choice.current = null;
  }, []);
  const clearSuggestions = useCallback(() => setProgress(IDLE), []);

  useEffect(() => dropChoice, [dropChoice]);
  return { ...progress, selectSuggestion, markBaseline, dropChoice, clearSuggestions };
}
