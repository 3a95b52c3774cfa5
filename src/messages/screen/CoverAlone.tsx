/** A message without a page of its own: its cover says it all. */
import { ScrollView, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toCard } from '@/actions/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useCard } from '@/data/hooks/cards';
import { isCardEffective } from '@/data/records/cards/card';
import type { Message } from '@/data/records/message';
import { useWindowSize } from '@/platform/windowSize';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SCROLLVIEW_PROPS } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { coverWidthIn } from '../coverWidth';
import { MessageCoverCard } from '../MessageCoverCard';

interface CoverAloneProps {
  readonly message: Message;
  readonly isDebuggable: boolean;
}

export function CoverAlone({ message: { id, cardId }, isDebuggable }: CoverAloneProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { width } = useWindowSize();
  const card = useCard(cardId);
  const open = (shown: string) => globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, toCard(shown), 'MessageScreen');
  // The back button has its place above.
  const room = { paddingTop: top + size.headerBar + spacing.sm, paddingBottom: bottom + spacing.xl, gap: spacing.xl };
  return (
    <ScrollView {...SCROLLVIEW_PROPS} contentContainerStyle={[styles.content, room]}>
      <MessageCoverCard
        messageId={id}
        renderMode="webview"
        effectiveWidth={coverWidthIn(width)}
        webviewDebuggingEnabled={isDebuggable}
      />
      {card && isCardEffective(card) ? <OrvikButton title={t('card.view')} onPress={() => open(card.id)} /> : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' } });
