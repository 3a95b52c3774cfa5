import { EmptyPanel, type EmptyPanelProps } from '@/cards/presentation/EmptyPanel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface EmptyStateProps extends Pick<EmptyPanelProps, 'topInset' | 'bottomInset' | 'floatingFooterHeight'> {
  /** What was searched for without finding any; absent where there are no cards at all. */
  readonly searchTerm?: string;
  readonly onAddCard: () => void;
  /** Given while nobody knows whether there are cards, because they could not be fetched. */
  readonly onRetry?: () => void;
}

/** In the place of the wallet's cards. */
export function EmptyState({ searchTerm, onAddCard, onRetry, ...insets }: EmptyStateProps) {
  const { t } = useTranslation();
  const icon = { name: 'card-outline' } as const;
  if (onRetry) {
    const action = {
      title: t('buttons.retry'),
      onPress: onRetry,
      icon: { name: 'refresh', type: 'material' },
    } as const;
    const [title, message] = [t('card.empty.notLoaded'), t('err.network_error')];
    return <EmptyPanel {...{ icon, title, message, action }} {...insets} />;
  }
  const action = { title: t('card.add'), onPress: onAddCard };
  if (searchTerm === undefined) {
    const [title, message] = [t('card.empty.noCards.title'), t('card.empty.noCards.message')];
    return <EmptyPanel {...{ icon, title, message, action }} {...insets} />;
  }
  const message = t('card.empty.noResults.message', { term: searchTerm });
  return <EmptyPanel title={t('card.empty.noResults.title')} {...{ message, action }} {...insets} />;
}

/** Below the app's own card, while it is the only one. */
export function FirstCardInvitation({ onAddCard }: Pick<EmptyStateProps, 'onAddCard'>) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const action = { title: t('card.add'), onPress: onAddCard };
  return <EmptyPanel message={t('card.empty.noBrandCards')} {...{ action }} topInset={spacing.xl} bottomInset={0} />;
}
