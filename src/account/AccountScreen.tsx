/** The account behind the profile: how people sign in, whom they can ask, and the ways out. */
import { type NavigationProp, type ParamListBase, useFocusEffect, useNavigation } from '@react-navigation/native';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { app } from '@/core/device/deviceFacts';
import { feel } from '@/core/events/feel';
import { translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { formatMobileNumber } from '@/core/phone/digits';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { deviceFacts } from '@/platform/device';
import { links } from '@/platform/links';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { type Profile, refreshProfile, useProfile } from '@/settings/person/profile';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { useSectionStyle, useStaggerEntrance } from '@/shared/ui/motion/useStaggerEntrance';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { SUPPORT_EMAIL } from '@/shared/ui/overlays/supportMail';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { SPRING_DAMP_ENTRANCE } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Page } from './Page';
import { PasskeyBanner } from './page/PasskeyBanner';
import { useSignOut } from './page/signOut';
import { writeToSupport } from './page/support';
import { useConnection } from './page/useConnection';
import { navigate } from './parts/navigate';
import { Row, Rows } from './parts/Rows';
import { OtherPasskeys } from './passkeySetup/OtherPasskeys';
import { offerPasskey } from './passkeySetup/PasskeySheet';
import { removePasskey } from './passkeySetup/passkeySetup';
import { usePasskeyStatus } from './passkeySetup/usePasskeyStatus';

const ENTRANCE = {
  sections: 2,
  initialTranslateY: 16,
  contentBaseDelay: 150,
  staggerDelay: 70,
  spring: SPRING_DAMP_ENTRANCE,
};
/** A number or an address is never cut. */
const ONE_LINE = { numberOfLines: 1, adjustsFontSizeToFit: true } as const;
const { termsOfService, privacyPolicy } = BASE_SETTINGS.App.legal;

const versionText = (): string =>
  app.isProduction ? deviceFacts.appVersion : `${deviceFacts.appVersion} (${deviceFacts.buildNumber})`;

function openPage(pages: Readonly<Record<string, string>>, title: string, reason: string): void {
  if (!requireNetwork()) return;
  feel('selection', reason);
  const url = pages[getLanguage()] ?? pages.en;
  navigate('BrowserScreen', { url, title, options: { presentation: 'modal' } });
}

function openOnline(route: string, reason: string): void {
  if (!requireNetwork()) return;
  feel('selection', reason);
  navigate(route);
}

async function openAppSettings(): Promise<void> {
  feel('selection', 'account_app_settings');
  try {
    await links.openAppSettings();
  } catch {
    await showErrorDialog({ message: translate('err.navigation_failed'), buttons: 'ok' });
  }
}

async function askToRemovePasskey(accountId: string): Promise<void> {
  const answer = await showSystemDialog({
    title: translate('passkey.remove'),
    message: translate('passkey.removeMessage'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('form.removeRow'), style: 'destructive' },
    ],
  });
  if (answer === 1) await removePasskey(accountId);
}

export function AccountScreen() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { profile } = useProfile();
  const { accountId, passkey } = usePasskeyStatus();
  const signOut = useSignOut(navigation, passkey === 'missing' ? accountId : null);
  const entrance = useStaggerEntrance(ENTRANCE);
  const first = useSectionStyle(entrance, 0);
  const second = useSectionStyle(entrance, 1);
  useFocusEffect(entrance.enter);
  useScreenBackHandler();

  return (
    <Page title={t('account.title')}>
      <Animated.View style={first}>{profile ? <PhoneRow {...profile} /> : <Unknown />}</Animated.View>
      <Animated.View style={[{ gap: spacing.xl }, second]}>
        {passkey === 'missing' && accountId ? (
          <PasskeyBanner onSetup={() => offerPasskey(accountId, 'default', t('passkey.title'))} />
        ) : null}
        {passkey === 'here' && accountId ? (
          <Rows>
            <Row
              icon={{ name: 'key', type: 'material' }}
              title={t('passkey.title')}
              right={<OrvikIcon name="check" color="success" accessibilityLabel={t('passkey.on')} />}
              onPress={() => askToRemovePasskey(accountId)}
            />
          </Rows>
        ) : null}
        {accountId ? <OtherPasskeys accountId={accountId} /> : null}
        <Rows>
          <Row
            icon={{ name: 'email' }}
            title={t('account.support')}
            subtitle={SUPPORT_EMAIL}
            subtitleProps={ONE_LINE}
            onPress={() => {
              feel('selection', 'account_support');
              return writeToSupport({ reason: 'general' });
            }}
          />
          <ConnectionRow />
          <Row icon={{ name: 'setting-outline' }} title={t('account.appSettings')} onPress={openAppSettings} />
          <Row
            icon={{ name: 'document-with-stamp' }}
            title={t('legal.terms')}
            onPress={() => openPage(termsOfService, t('legal.terms'), 'account_terms')}
          />
          <Row
            icon={{ name: 'verified_user' }}
            title={t('legal.privacyPolicy')}
            onPress={() => openPage(privacyPolicy, t('legal.privacyPolicy'), 'account_privacy')}
          />
        </Rows>
        <SignOutRow {...signOut} />
        <View style={[styles.end, { gap: spacing.sm }]}>
          <OrvikText size="caption2" color="secondary">
            {t('account.appVersion', { version: versionText() })}
          </OrvikText>
          <OrvikButton
            variant="clear"
            size="sm"
            color="error"
            title={t('account.delete')}
            onPress={() => openOnline('DeleteAccount', 'account_delete')}
          />
        </View>
      </Animated.View>
    </Page>
  );
}

function PhoneRow({ phoneList: [phone] }: Profile) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const number = phone?.fullNumber && formatMobileNumberAdvanced(formatMobileNumber(phone.fullNumber), true);
  return (
    <Rows>
      <Row
        icon={{ name: 'phone' }}
        main={
          <View style={{ gap: spacing.xxs }}>
            <OrvikText {...ONE_LINE} size="title2" weight="600">
              {number || t('account.noPhone')}
            </OrvikText>
            {number ? (
              <View style={[styles.row, { gap: spacing.xxs }]}>
                <OrvikIcon name="verified" type="material" size="caption1" color="success" aria-hidden />
                <OrvikText size="caption2" color="success">
                  {t('account.verified')}
                </OrvikText>
              </View>
            ) : null}
          </View>
        }
        accessibilityHint={t('auth.updateMobile')}
        onPress={() => openOnline('ChangeMobile', 'account_change_mobile')}
      />
    </Rows>
  );
}

/** The record comes with the first synchronisation. The ways out are there without it. */
function Unknown() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={[styles.end, { gap: spacing.md }]}>
      <OrvikText color="secondary">{t('account.noData')}</OrvikText>
      <OrvikButton size="sm" color="secondary" title={t('buttons.refresh')} onPress={refreshProfile} />
    </View>
  );
}

function ConnectionRow() {
  const { t } = useTranslation();
  const { isConnected, glyph } = useConnection();
  const state = t(isConnected ? 'account.online' : 'account.offline');
  const color = isConnected ? 'success' : 'error';
  return (
    <Row
      icon={{ name: 'language', type: 'material' }}
      title={t('account.network')}
      right={<OrvikIcon name={glyph} type="material" size="title1" color={color} accessibilityLabel={state} />}
    />
  );
}

function SignOutRow({ isBusy, start }: ReturnType<typeof useSignOut>) {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  return (
    <Rows>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('account.logout')}
        disabled={isBusy}
        onPress={useGuardedCallback(start)}
        style={[styles.row, styles.middle, { minHeight: size.m56, gap: spacing.sm }]}
      >
        {isBusy ? (
          <ActivityIndicator size="small" color={colors.semantic.error.main} />
        ) : (
          <OrvikIcon name="logout" type="material" color="error" aria-hidden />
        )}
        <OrvikText color="error" weight="600">
          {t('account.logout')}
        </OrvikText>
      </Pressable>
    </Rows>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  middle: { justifyContent: 'center' },
  end: { alignItems: 'center' },
});
