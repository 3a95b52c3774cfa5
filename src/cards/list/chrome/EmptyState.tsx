import { EmptyPanel, type EmptyPanelProps } from '@/cards/presentation/EmptyPanel';
import { useTranslation } from '@/core/i18n/useTranslation';

export interface EmptyStateProps extends Pick<EmptyPanelProps, 'topInset' | 'bottomInset'> {
  /** What was searched for without finding any; absent where there are no cards at all. */
  readonly searchTerm?: string;
  readonly onActionPress: () => void;
}

/** In the place of the wallet's cards. */
export function EmptyState({ searchTerm, onActionPress, ...insets }: EmptyStateProps) {
  const { t } = useTranslation();
  const action = { title: t('card.add'), onPress: onActionPress };
  if (searchTerm === undefined) {
    const [title, message] = [t('card.empty.noCards.title'), t('card.empty.noCards.message')];
    return <EmptyPanel icon={{ name: 'card-outline' }} {...{ title, message, action }} {...insets} />;
  }
  const message = t('card.empty.noResults.message', { term: searchTerm });
  return <EmptyPanel title={t('card.empty.noResults.title')} {...{ message, action }} {...insets} />;
}
