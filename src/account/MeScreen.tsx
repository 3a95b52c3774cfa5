/** The person's own page: who they are, and the way to everything that is theirs. */
import { useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { Form } from '@/forms/Form';
import type { FormHandle } from '@/forms/form/BaseForm';
import { FormScrollView } from '@/forms/form/FormScrollView';
import { type ProfileFormValues, useProfile } from '@/settings/person/profile';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { FloatingHeader } from '@/shared/ui/headers/FloatingHeader';
import { HeaderTitle } from '@/shared/ui/headers/HeaderTitle';
import { showPictureFailure } from '@/shared/ui/images/pictureFailure';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { confirmDiscard } from '@/shared/ui/overlays/confirmDiscard';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { readableOnTheme } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AvatarWithTenure, GOLD } from './avatar/AvatarWithTenure';
import { type Tenure, tenureOf } from './avatar/tenure';
import { PROFILE_FORM, PROFILE_WITHOUT_ADDRESSES } from './form/profileForm';
import { addAddress } from './me/addAddress';
import { OwnThings } from './me/OwnThings';
import { hasChanges, type PictureChange, saveProfile } from './profile/saveProfile';

const log = logger('MeScreen');
const ARRAY_HANDLERS = { addressList: addAddress };

export function MeScreen() {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { top } = useSafeAreaInsets();
  const { profile, formValues } = useProfile();
  const isTab = useRoute().name === 'Me';
  const editing = useEditing(formValues);
  // Whoever edits saves or cancels before going elsewhere.
  const { scrollHandler, scrollY, bottomPadding } = useTabBar({ enabled: isTab && !editing.isOn });
  useDoNotDisturb({ isHeld: editing.isOn });

  if (!profile || !formValues) {
    return (
      <View style={[styles.middle, { padding: spacing.xxl, backgroundColor: colors.background.primary }]}>
        <OrvikText color="secondary" style={styles.text}>
          {t('me.arriving')}
        </OrvikText>
      </View>
    );
  }
  const tenure = tenureOf(profile.registeredAt);
  const { isOn, isSaving } = editing;
  return (
    <View style={[styles.screen, { backgroundColor: colors.background.primary }]}>
      <FloatingHeader
        kind={isOn ? 'over' : isTab ? 'tab' : 'deeper'}
        scrollY={isOn ? undefined : scrollY}
        fogGradient
        title={isTab ? <HeaderTitle kind="tab" text={t('common.tabs.Me')} /> : t('common.tabs.Me')}
        onLeave={isOn ? editing.leave : undefined}
        isLeaveDisabled={isSaving}
        action={
          isOn
            ? {
                title: t('buttons.save'),
                titleStyle: styles.main,
                loading: isSaving ? {} : null,
                onPress: () => editing.save(profile.personId),
              }
            : { title: t('buttons.edit'), onPress: editing.begin }
        }
      />
      <FormScrollView
        onScroll={scrollHandler}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{
          paddingTop: (top || spacing.md) + size.headerBar,
          paddingHorizontal: spacing.xl,
          paddingBottom: bottomPadding + spacing.xl,
        }}
      >
        <View style={[styles.head, { marginBottom: spacing.xl }]}>
          <AvatarWithTenure
            source={profile.imageUri}
            gender={profile.gender}
            displayName={profile.displayName}
            tenure={tenure}
            scrollY={scrollY}
            isEditing={isOn}
            onImageChange={editing.choosePicture}
            onError={showPictureFailure}
          />
          <OrvikText size="heading4" weight="bold" numberOfLines={2} accessibilityRole="header" style={styles.text}>
            {profile.displayName}
          </OrvikText>
          {profile.registeredAt ? <TenureLine {...tenure} /> : null}
        </View>
        <Form
          formRef={editing.form}
          definition={isOn || formValues.addressList.length > 0 ? PROFILE_FORM : PROFILE_WITHOUT_ADDRESSES}
          defaultValues={formValues}
          mode={isOn ? 'edit' : 'view'}
          arrayHandlers={ARRAY_HANDLERS}
        />
        {/* Below the form, which then stays in its place while it is edited. */}
        {isOn ? null : <OwnThings personId={profile.personId} style={{ marginTop: spacing.xl }} />}
      </FormScrollView>
    </View>
  );
}

function TenureLine({ sinceYear, isDecade }: Tenure) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <OrvikText size="caption2" color={isDecade ? readableOnTheme(colors, GOLD) : 'secondary'} style={styles.text}>
      {t('me.memberSince', { year: sinceYear })}
    </OrvikText>
  );
}

/** From the first change to its end, kept or dropped. */
function useEditing(stored: ProfileFormValues | null) {
  const form = useRef<FormHandle>(null);
  const [isOn, setOn] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const picture = useRef<PictureChange>(undefined);

  const end = useCallback(() => {
    picture.current = undefined;
    setOn(false);
  }, []);

  // What synchronisation brings is shown, but never to somebody who is typing.
  const values = useRef(stored);
  values.current = stored;
  const opened = useRef<ProfileFormValues>(undefined);
  const version = JSON.stringify(stored);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each version of the record counts, not each reading of it
  useEffect(() => {
    if (!isOn && values.current) form.current?.reset(values.current);
  }, [isOn, version]);

  const leave = async () => {
    const isChanged = hasChanges(form.current?.getValues() ?? {}, picture.current, opened.current);
    if (!isSaving && (!isChanged || (await confirmDiscard()))) end();
  };
  useScreenBackHandler({ enabled: isOn, onBack: leave });

  const save = async (personId: string) => {
    const result = await form.current?.submit();
    if (!result?.success) {
      if (result?.cancelledAgreement) log.info('User cancelled agreement');
      return;
    }
    setSaving(true);
    try {
      await saveProfile(result.data, picture.current, opened.current);
      end();
    } catch (cause) {
      log.warn('Failed to save profile changes', { personId }, cause);
      void showErrorDialog({ message: errMessage(toAppError(cause)), buttons: 'ok' });
    }
    setSaving(false);
  };
  const choosePicture = (chosen: { readonly uri: string } | null) => {
    picture.current = chosen?.uri ?? null;
  };
  const begin = () => {
    opened.current = stored ?? undefined;
    setOn(true);
  };
  return { form, isOn, isSaving, begin, leave, save, choosePicture };
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  head: { alignItems: 'center' },
  text: { textAlign: 'center' },
  main: { fontWeight: '700' },
});
