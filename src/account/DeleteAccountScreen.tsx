/** The last page of an account: what goes with it, or what has to be settled first. */
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useDoNotDisturb } from '@/shared/ui/browser/useDoNotDisturb';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { useScreenBackHandler } from '@/shared/ui/motion/useScreenBackHandler';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { endOf } from './deletion/describeMembership';
import type { CardInfo } from './deletion/memberships';
import { useDeletion } from './deletion/useDeletion';
import { Page } from './Page';
import { Row, Rows } from './parts/Rows';
import { usePasskeyStatus } from './passkeySetup/usePasskeyStatus';

/**
 * Stands in for the close and back handlers while a deletion runs. Passing this, not undefined, is
 * what makes the press do nothing, because undefined leaves `Page` and the back hook to their own
 * behaviour.
 */
const nothing = () => undefined;

/**
 * One of three pages is drawn, in order of precedence: no memberships known gives a retry, at
 * least one active membership gives a request for deletion, and otherwise deletion itself is
 * confirmed. Both of the last two buttons call the same `press`, so what a press leads to is
 * decided in `useDeletion` and not by the branch that is drawn here.
 */
export function DeleteAccountScreen() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { t } = useTranslation();
  const { spacing } = useTheme();
  // Missing `memberships` means that the check has no answer, which is not the same as an answer
  // with empty lists. Keep the two apart: with empty lists the code falls through to the
  // confirmation, so a failed check turned into empty lists would offer deletion straight away.
  const { memberships, isBusy, press, refresh } = useDeletion(navigation);
  const { passkey } = usePasskeyStatus();
  useDoNotDisturb();
  // What has begun comes to its end.
  useScreenBackHandler({ onBack: isBusy ? nothing : undefined });

  // Spread into the button of each branch, so all three show the same busy state. `loading` takes
  // an object or null here, not a boolean: the empty object switches it on. `as const` keeps
  // `size` as the literal 'lg', where it would otherwise widen to string.
  const button = { size: 'lg', loading: isBusy ? {} : null } as const;
  return (
    <Page title={t('account.delete')} onClose={isBusy ? nothing : undefined}>
      {!memberships ? (
        <>
          <Notice glyph="info" tone="secondary" title={t('err.title')} text={t('account.notChecked')} />
          <OrvikButton {...button} title={t('buttons.retry')} onPress={refresh} />
        </>
      ) : memberships.active.length > 0 ? (
        <>
          <Notice
            glyph="info"
            tone="secondary"
            title={t('account.requiresVerification')}
            text={t('account.activeMemberships')}
          />
          <Cards cards={memberships.active} />
          <OrvikButton {...button} variant="outline" color="error" title={t('account.requestDelete')} onPress={press} />
        </>
      ) : (
        <>
          <Notice
            glyph="delete-outline"
            tone="error"
            title={t('account.confirmDelete')}
            text={t('account.confirmDeleteMessage')}
          />
          {passkey === 'here' || memberships.others.length > 0 ? (
            <View style={{ gap: spacing.sm }}>
              <OrvikText size="caption2" color="secondary" accessibilityRole="header">
                {t('account.leaving')}
              </OrvikText>
              {passkey === 'here' ? (
                <Rows>
                  <Row icon={{ name: 'fingerprint', type: 'material' }} title={t('passkey.title')} />
                </Rows>
              ) : null}
              <Cards cards={memberships.others} />
            </View>
          ) : null}
          <OrvikButton {...button} variant="outline" color="error" title={t('account.delete')} onPress={press} />
        </>
      )}
    </Page>
  );
}

interface NoticeProps {
  readonly glyph: string;
  readonly tone: 'secondary' | 'error';
  readonly title: string;
  readonly text: string;
}

/**
 * The icon is hidden from screen readers because title and text already say everything, and the
 * title is marked as a header so that they can jump to it. The tile becomes a circle because its
 * radius is taken as half of its side; change the two sizes together.
 */
function Notice({ glyph, tone, title, text }: NoticeProps) {
  const { colors, spacing, size } = useTheme();
  const tile = { width: size.m80, height: size.m80, borderRadius: size.m40 };
  return (
    <View style={[styles.middle, { gap: spacing.md }]}>
      <View style={[styles.middle, tile, { backgroundColor: colors.background.grouped }]}>
        <OrvikIcon name={glyph} type="material" size="display1" color={tone} aria-hidden />
      </View>
      <OrvikText size="heading3" weight="bold" accessibilityRole="header" style={styles.text}>
        {title}
      </OrvikText>
      <OrvikText color="secondary" style={styles.text}>
        {text}
      </OrvikText>
    </View>
  );
}

/**
 * Serves both the active memberships that hold deletion up and the others that go with the
 * account. An empty list still draws an empty `Rows`, which happens when the passkey alone opens
 * the leaving section. The truthiness check on `imageUrl` sends an empty string to the default
 * picture as well as a missing one, and that same picture fills the place while a remote one
 * loads.
 */
function Cards({ cards }: { readonly cards: readonly CardInfo[] }) {
  return (
    <Rows>
      {cards.map((card) => (
        <Row
          key={card.id}
          leftContainerStyle={styles.card}
          left={
            <CachedImage
              source={card.imageUrl ? { uri: card.imageUrl } : IMAGES.CARD_DEFAULT}
              placeholder={IMAGES.CARD_DEFAULT}
              style={styles.card}
            />
          }
          title={card.name}
          subtitle={endOf(card)}
        />
      ))}
    </Rows>
  );
}

/**
 * `card` is given to the row's left container and to the image inside it, so both take up one box
 * of 76.8 by 48, a ratio of 1.6. Changing only one of them would leave the picture cut off or off
 * centre.
 */
const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
  card: { width: 76.8, height: 48, borderRadius: 3 },
});
