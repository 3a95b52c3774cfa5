/** What the server tells the person about any of their cards, newest first. */
import { FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { findNotices } from '@/actions/stored/notices';
import { showUIActions } from '@/actions/uiActions';
import { globalEventEmitter } from '@/core/events/bus';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { happened } from '@/core/time/happened';
import { getText } from '@/core/util/objects';
import { useRealm, useRealmQuery, useRecordTime } from '@/data/hooks/live';
import { useCurrentPerson } from '@/data/hooks/persons';
import type { Action } from '@/data/records/action';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

async function follow({ actions }: Action): Promise<void> {
  const { uiActions } = await getPartyServices().actionService.executeMultiple(actions ?? []);
  showUIActions(uiActions, globalEventEmitter, 'NotificationListScreen');
}

export function NotificationListScreen() {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const personId = useCurrentPerson()?.id ?? '';
  const [database, now] = [useRealm(), useRecordTime()];
  const notices = useRealmQuery<Action>(
    'Action',
    () => findNotices(database, personId, now).sorted('createdAt', true),
    [personId, now],
  );
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <Header kind="over" title={t('widgets.notifications')} />
      <FlatList
        data={[...notices]}
        keyExtractor={({ id }) => id}
        contentContainerStyle={[styles.list, { padding: spacing.xl, paddingBottom: bottom + spacing.xl }]}
        renderItem={({ item }) => (
          <ListItem
            title={getText(item.data, 'title')}
            subtitle={getText(item.data, 'body')}
            value={happened(item.createdAt).fromNow()}
            titleProps={{ weight: 'bold' }}
            onPress={item.actions?.length ? () => follow(item) : undefined}
          />
        )}
        ListEmptyComponent={
          <View style={styles.empty}>
            <OrvikText color="secondary" style={styles.centred}>
              {t('widgets.noNotifications')}
            </OrvikText>
          </View>
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { flexGrow: 1 },
  empty: { flex: 1, justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
