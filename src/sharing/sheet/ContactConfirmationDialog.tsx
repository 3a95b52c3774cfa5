/** Makes sure that it goes to the right person, and to the right one of their numbers. */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { messageOf } from '@/core/errors/caught';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { Dialog, type DialogButton } from '@/shared/ui/dialogs/Dialog';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Contact, ContactNumber } from '../contacts/contacts';

interface Outcome {
  readonly success: boolean;
  readonly error?: string;
  /** `error` asks whether they should be reminded. */
  readonly isReminderError?: boolean;
}

interface ConfirmationOptions {
  readonly userCountry: string;
  /** Nothing is sent yet: the person says which of several numbers is meant. */
  readonly isChoice?: boolean;
  /** Works while the dialog is up, which says when it fails. */
  readonly onConfirm?: (contact: Contact, phone: ContactNumber) => Promise<Outcome>;
  readonly onCancel?: () => void;
}

export type Confirmation =
  | { readonly confirmed: false }
  | {
      readonly confirmed: true;
      readonly contact: Contact;
      readonly phone: ContactNumber;
      readonly sendReminder?: boolean;
    };

interface ContentProps extends Pick<GivenToContent, 'onClose'>, Omit<ConfirmationOptions, 'onCancel'> {
  readonly contact: Contact;
  readonly onAnswer: (answer: Confirmation) => void;
}

const DECLINED: Confirmation = { confirmed: false };

/** By the words that phones put before a number. */
const PHONE_ICONS: ReadonlyArray<readonly [words: RegExp, icon: string]> = [
  [/mobile|cell|iphone/i, 'smartphone'],
  [/work|business/i, 'work'],
  [/home/i, 'home'],
];
const getPhoneIcon = (label: string): string => PHONE_ICONS.find(([words]) => words.test(label))?.[1] ?? 'phone';

function Content({ contact, userCountry, isChoice = false, onConfirm, onAnswer, onClose }: ContentProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { name, numbers, imageUrl, isTyped } = contact;
  const [phone, setPhone] = useState(numbers[0]);
  const [isBusy, setBusy] = useState(false);
  const [failure, setFailure] = useState<Outcome>();
  const answer = (given: Confirmation) => {
    onAnswer(given);
    onClose();
  };
  const confirm = async () => {
    if (!phone) return answer(DECLINED);
    if (!onConfirm) return answer({ confirmed: true, contact, phone });
    setBusy(true);
    const outcome = await onConfirm(contact, phone).catch(
      (cause: unknown): Outcome => ({ success: false, error: messageOf(cause) }),
    );
    setBusy(false);
    if (outcome.success) answer({ confirmed: true, contact, phone });
    else setFailure(outcome);
  };
  if (failure) {
    const remind = () => phone && answer({ confirmed: true, contact, phone, sendReminder: true });
    const buttons: DialogButton[] = failure.isReminderError
      ? [
          { title: t('buttons.no'), onPress: () => answer(DECLINED) },
          { title: t('buttons.yes'), color: 'brand', onPress: remind },
        ]
      : [{ title: t('buttons.ok'), onPress: () => answer(DECLINED) }];
    return <Dialog title={failure.error ?? t('sharing.notSent')} buttons={buttons} />;
  }
  const format = ({ number }: ContactNumber) => formatMobileNumberAdvanced(number, 'AUTO', userCountry);
  return (
    <Dialog
      title={t(isChoice ? 'sharing.chooseNumber' : 'sharing.sendTo', { name })}
      buttons={[
        { title: t('buttons.cancel'), disabled: isBusy, onPress: () => answer(DECLINED) },
        { title: t('buttons.confirm'), color: 'brand', loading: isBusy ? {} : null, onPress: confirm },
      ]}
    >
      <View style={[styles.content, { gap: spacing.md }]}>
        <Avatar size={size.m80} source={imageUrl} text={name} />
        {numbers.length === 1 && !isTyped ? (
          <OrvikText color="secondary">{numbers.map(format).join('')}</OrvikText>
        ) : null}
        {numbers.length > 1 ? (
          <View accessibilityRole="radiogroup" style={[styles.choices, { gap: spacing.md }]}>
            {numbers.map((one) => (
              <Pressable
                key={one.number}
                accessibilityRole="radio"
                aria-checked={one === phone}
                disabled={isBusy}
                onPress={() => setPhone(one)}
                style={[styles.choice, { minHeight: size.minHeight, gap: spacing.md }]}
              >
                <SelectMark type="radio" isSelected={one === phone} />
                <View style={styles.words}>
                  <OrvikText>{format(one)}</OrvikText>
                  {one.label ? (
                    <OrvikText size="caption2" color="secondary">
                      {one.label}
                    </OrvikText>
                  ) : null}
                </View>
                <OrvikIcon
                  name={getPhoneIcon(one.label)}
                  type="material"
                  size="title1"
                  color="secondary"
                  accessible={false}
                  aria-hidden
                />
              </Pressable>
            ))}
          </View>
        ) : null}
      </View>
    </Dialog>
  );
}

export const ContactConfirmationDialog = {
  /** Also resolves when the person leaves it without an answer. */
  show(contact: Contact, { onCancel, ...options }: ConfirmationOptions): Promise<Confirmation> {
    return new Promise<Confirmation>((resolve, reject) => {
      ModalManager.showModal({
        component: Content,
        props: { ...options, contact, onAnswer: resolve },
        position: 'center',
        backdropDismiss: true,
        onClose: () => resolve(DECLINED),
      }).catch(reject);
    }).then((answer) => {
      if (!answer.confirmed) onCancel?.();
      return answer;
    });
  },
};

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  choices: { alignSelf: 'stretch' },
  choice: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
});
