/** Makes sure that it goes to the right person, and to the right one of their numbers. */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatMobileNumberAdvanced } from '@/core/phone/mobileNumber';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { Dialog } from '@/shared/ui/dialogs/Dialog';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Contact, ContactNumber } from '../contacts/contacts';

interface NumberQuestionProps extends Pick<GivenToContent, 'onClose'> {
  readonly contact: Contact;
  readonly country: string;
  readonly onAnswer: (number: ContactNumber) => void;
}

function NumberQuestion({ contact, country, onAnswer, onClose }: NumberQuestionProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { name, numbers, imageUrl, isTyped } = contact;
  const [chosen, setChosen] = useState(numbers[0]);
  const confirm = () => {
    if (chosen) onAnswer(chosen);
    onClose();
  };
  const format = ({ number }: ContactNumber) => formatMobileNumberAdvanced(number, 'AUTO', country);
  return (
    <Dialog
      title={t('sharing.sendTo', { name })}
      buttons={[
        { title: t('buttons.cancel'), onPress: onClose },
        { title: t('buttons.confirm'), color: 'primary', onPress: confirm },
      ]}
    >
      <View style={[styles.content, { gap: spacing.md }]}>
        <Avatar size={size.m80} source={imageUrl} text={name} />
        {numbers.length === 1 && !isTyped ? (
          <OrvikText color="secondary">{numbers.map(format).join('')}</OrvikText>
        ) : null}
        {numbers.length > 1 ? (
          <View accessibilityRole="radiogroup" style={styles.choices}>
            {numbers.map((one) => (
              <Pressable
                key={one.number}
                accessibilityRole="radio"
                aria-checked={one === chosen}
                onPress={() => setChosen(one)}
                style={[styles.choice, { minHeight: size.minHeight, gap: spacing.md }]}
              >
                <SelectMark type="radio" isSelected={one === chosen} />
                <View style={styles.words}>
                  <OrvikText>{format(one)}</OrvikText>
                  {one.label ? (
                    <OrvikText size="caption2" color="secondary">
                      {one.label}
                    </OrvikText>
                  ) : null}
                </View>
              </Pressable>
            ))}
          </View>
        ) : null}
      </View>
    </Dialog>
  );
}

/** Undefined when the person thinks better of it. */
export function askForNumber(contact: Contact, country: string): Promise<ContactNumber | undefined> {
  return new Promise((resolve, reject) => {
    ModalManager.showModal({
      component: NumberQuestion,
      props: { contact, country, onAnswer: resolve },
      position: 'center',
      backdropDismiss: true,
      onClose: () => resolve(undefined),
    }).catch(reject);
  });
}

const styles = StyleSheet.create({
  content: { alignItems: 'center' },
  choices: { alignSelf: 'stretch' },
  choice: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
});
