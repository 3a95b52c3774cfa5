/** Whose wallet this is, and the way out, until the profile is built. */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { performLogout } from '@/data/auth/authState';
import { useCurrentPerson } from '@/data/hooks/persons';
import { useAppDispatch } from '@/data/store/store';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EmptyState } from './EmptyState';

export function MeTab() {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { top } = useSafeAreaInsets();
  const { bottomPadding } = useTabBar();
  const dispatch = useAppDispatch();
  const person = useCurrentPerson();
  const number = person?.phoneList[0]?.fullNumber;

  const signOut = async () => {
    emitSystemEvent(Events.UI_LOGOUT_STARTED);
    await dispatch(performLogout());
    emitSystemEvent(Events.UI_LOGOUT_ENDED);
  };

  return (
    <View
      style={[
        styles.screen,
        { backgroundColor: colors.background.primary, padding: spacing.xl },
        { paddingTop: top, paddingBottom: bottomPadding + spacing.xl },
      ]}
    >
      <EmptyState
        icon="user-outline"
        title={person?.fullName ?? ''}
        text={number && formatMobileNumberAdvanced(`+${number}`, true)}
      />
      <OrvikButton title={t('account.logout')} color="secondary" onPress={signOut} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
