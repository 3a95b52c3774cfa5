/** The app's own search over a shop's page: it suggests while the person types, and leads the page to what they want. */
import { useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { PlainObject } from '@/core/util/objects';
import { FloatingSearch } from '@/shared/ui/search/FloatingSearch';
import { SearchSuggestions } from './SearchSuggestions';
import { getSearchAddress } from './searchAddress';
import { useAppletPredictiveSearch } from './useAppletPredictiveSearch';

interface StorefrontSearchProps {
  readonly config: PlainObject;
  readonly onFind: (url: string) => void;
  readonly onClose: () => void;
}

export function StorefrontSearch({ config, onFind, onClose }: StorefrontSearchProps) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const suggestions = useAppletPredictiveSearch(text, config);
  const lead = (url: string | null) => {
    if (url) onFind(url);
    onClose();
  };
  const search = (wanted: string) => lead(getSearchAddress(config, wanted));
  return (
    <>
      <SearchSuggestions suggestions={suggestions} onSelectAddress={lead} onSelectSearch={search} />
      <FloatingSearch
        autoFocus
        value={text}
        onChange={setText}
        onDismiss={onClose}
        onSubmit={() => search(text)}
        placeholder={t('widgets.search.placeholder')}
      />
    </>
  );
}
