/** Asks how the person likes the app: the store hears of the good answers, we of the others. */
import { useRef, useState } from 'react';
import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { storeReview } from '@/platform/storeReview';
import { Dialog } from '@/shared/ui/dialogs/Dialog';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const STARS = [1, 2, 3, 4, 5];
/** People see what they have chosen. */
const SHOWN_MS = 300;

export interface Rating {
  readonly rating: number;
  readonly feedback?: string;
}

interface EngageRateAppDialogProps {
  /** From here on a rating is a good one. */
  readonly minRating: number;
  readonly showFeedbackForm: boolean;
  readonly redirectToStore: boolean;
  /** Told once. */
  readonly onAnswer: (rating: Rating) => void;
  /** Comes from the modal. */
  readonly onClose: () => void;
}

export function EngageRateAppDialog({
  minRating,
  showFeedbackForm,
  redirectToStore,
  onAnswer,
  onClose,
}: EngageRateAppDialogProps) {
  const { t } = useTranslation();
  const [rating, setRating] = useState(0);
  const [isAsked, setAsked] = useState(false);
  const [feedback, setFeedback] = useState('');
  const isChosen = useRef(false);

  const finish = (answer: Rating): void => {
    onAnswer(answer);
    onClose();
  };
  const choose = (stars: number): void => {
    if (isChosen.current) return;
    isChosen.current = true;
    setRating(stars);
    setTimeout(() => {
      if (stars < minRating && showFeedbackForm) {
        setAsked(true);
        return;
      }
      if (stars >= minRating && redirectToStore) storeReview.request().catch(() => undefined);
      finish({ rating: stars });
    }, SHOWN_MS);
  };
  if (!isAsked) {
    return (
      <Dialog title={t('engagement.rating.title')} message={t('engagement.rating.message')} buttons={NO_BUTTONS}>
        <Stars rating={rating} onChoose={choose} />
      </Dialog>
    );
  }
  const text = feedback.trim();
  return (
    <Dialog
      title={t('engagement.rating.improveTitle')}
      message={t('engagement.rating.improveMessage')}
      buttons={[
        { title: t('buttons.cancel'), onPress: () => finish({ rating }) },
        {
          title: t('buttons.submit'),
          color: 'brand',
          disabled: text === '',
          onPress: () => finish({ rating, feedback: text }),
        },
      ]}
    >
      <Feedback text={feedback} onChange={setFeedback} />
    </Dialog>
  );
}

const NO_BUTTONS = [] as const;

function Stars({ rating, onChoose }: { readonly rating: number; readonly onChoose: (stars: number) => void }) {
  const { t } = useTranslation();
  const { size, spacing } = useTheme();
  return (
    <View style={[styles.row, { paddingTop: spacing.md }]}>
      {STARS.map((star) => (
        <Pressable
          key={star}
          accessibilityRole="button"
          accessibilityLabel={t('engagement.rating.stars', { count: star })}
          onPress={() => onChoose(star)}
          style={({ pressed }) => [
            styles.star,
            { width: size.minHeight, height: size.minHeight, opacity: pressed ? 0.6 : 1 },
          ]}
        >
          <OrvikIcon type="material" name={star <= rating ? 'star' : 'star_border'} size="display1" color="brand" />
        </Pressable>
      ))}
    </View>
  );
}

function Feedback({ text, onChange }: { readonly text: string; readonly onChange: (text: string) => void }) {
  const { t } = useTranslation();
  const { colors, spacing, size, fontSize, fontFamily, borderRadius } = useTheme();
  return (
    <TextInput
      multiline
      autoFocus
      value={text}
      onChangeText={onChange}
      placeholder={t('engagement.rating.placeholder')}
      placeholderTextColor={colors.text.secondary}
      accessibilityLabel={t('engagement.rating.placeholder')}
      style={[
        styles.field,
        {
          minHeight: size.m96,
          marginTop: spacing.md,
          padding: spacing.md,
          borderRadius: borderRadius.md,
          borderColor: colors.border.secondary,
          backgroundColor: colors.background.primary,
          color: colors.text.primary,
          fontSize: fontSize.body2,
          fontFamily,
        },
      ]}
    />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center' },
  star: { alignItems: 'center', justifyContent: 'center' },
  field: { textAlignVertical: 'top', borderWidth: StyleSheet.hairlineWidth },
});
