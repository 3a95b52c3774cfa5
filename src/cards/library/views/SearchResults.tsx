/** What is found for the words in a search bar; when there is nothing, the way to a card of one's own. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EmptyPanel } from '@/cards/presentation/EmptyPanel';
import { isQueryLongEnough } from '@/cards/search/masterSearch';
import { SEARCH_PAGE_SIZE, useCardMasterSearch } from '@/cards/search/useCardMasterSearch';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useDebounced } from '@/core/util/useDebounced';
import { Announced, AnnouncedText } from '@/shared/ui/primitives/Announced';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CardMasterList, type CardMasterListProps } from './CardMasterList';

const SEARCH_AFTER_MS = 250;
/** Whoever is still thinking of the next letter is not told that there is nothing. */
const GIVE_UP_AFTER_MS = SEARCH_AFTER_MS + 800;

interface SearchResultsProps extends Omit<CardMasterListProps, 'cards' | 'header' | 'onEndReached' | 'ref'> {
  /** As it is typed. */
  readonly query: string;
  /** Restricts the search to a category. */
  readonly categoryTags?: readonly string[];
  /** Absent while something else is under way. */
  readonly onAddCustomCard?: () => void;
}

export function SearchResults({ query, categoryTags, onAddCustomCard, topInset, ...list }: SearchResultsProps) {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const searched = useDebounced(query, SEARCH_AFTER_MS);
  const [page, setPage] = useState({ of: '', limit: SEARCH_PAGE_SIZE });
  const limit = page.of === searched ? page.limit : SEARCH_PAGE_SIZE;
  const { results, total, hasMore, isSearching } = useCardMasterSearch(searched, limit, categoryTags);
  const isGivenUp = useDebounced(query, GIVE_UP_AFTER_MS) === query && !isSearching;

  if (!query.trim()) return null;

  const isTooShort = !isQueryLongEnough(query);
  const nothing = {
    title: t('card.cantFind'),
    message: t(isTooShort ? 'card.queryTooShort' : 'card.cantFindMessage'),
  };
  const action = onAddCustomCard && { title: t('card.addCustomCard'), onPress: onAddCustomCard };
  return (
    <View style={[FIXED_POSITION, { backgroundColor: colors.background.primary }]}>
      {results.length > 0 && (
        <CardMasterList
          cards={results}
          header={
            <AnnouncedText
              size="caption1"
              color="tertiary"
              style={{ paddingHorizontal: spacing.xl, paddingVertical: spacing.xs }}
            >
              {t('cardLibrary.search.resultsCount', { count: total })}
            </AnnouncedText>
          }
          onEndReached={() => hasMore && setPage({ of: searched, limit: limit + SEARCH_PAGE_SIZE })}
          topInset={topInset}
          {...list}
        />
      )}
      {results.length === 0 && isGivenUp && (
        <Announced words={listTexts(nothing.title, nothing.message)} style={styles.fill}>
          <EmptyPanel
            {...nothing}
            action={isTooShort ? undefined : action}
            topInset={topInset}
            bottomInset={list.bottomInset}
          />
        </Announced>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
