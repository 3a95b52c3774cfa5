/** Asks for a text. */
import { useState } from 'react';
import { StyleSheet, TextInput } from 'react-native';
import { fonts } from '@/platform/fonts';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Dialog } from './Dialog';

interface InputButton {
  readonly text: string;
  /** "cancel" gives up: it needs no text. */
  readonly style?: string;
}

export type InputResult =
  | {
      readonly buttonIndex: number;
      readonly buttonText: string;
      readonly inputValue: string;
      readonly dismissed: boolean;
    }
  | { readonly dismissed: true };

export interface InputRequest extends Spoken {
  readonly title?: string;
  readonly message?: string;
  readonly placeholder?: string;
  readonly buttons?: readonly InputButton[];
  readonly properties?: { readonly minLength?: number };
}

interface TextEntryProps extends InputRequest {
  readonly onAnswer: (answer: InputResult) => void;
  readonly onClose: () => void;
}

const isCancel = ({ style }: InputButton): boolean => style === 'cancel';

function TextEntry({ title, message, placeholder, buttons = [], properties, onAnswer, onClose }: TextEntryProps) {
  const { colors, spacing, size, fontFamily, fontSize, borderRadius } = useTheme();
  const [text, setText] = useState('');
  const isLongEnough = text.trim().length >= (properties?.minLength ?? 0);

  const answer = (button: InputButton) => {
    const buttonIndex = buttons.indexOf(button);
    onAnswer({ buttonIndex, buttonText: button.text, inputValue: text, dismissed: isCancel(button) });
    onClose();
  };
  const submit = () => {
    const confirmation = buttons.find((button) => !isCancel(button));
    if (confirmation && isLongEnough) answer(confirmation);
  };

  return (
    <Dialog
      title={title}
      message={message}
      buttons={buttons.map((button) => ({
        title: button.text,
        color: isCancel(button) ? 'tertiary' : 'primary',
        disabled: !isCancel(button) && !isLongEnough,
        onPress: () => answer(button),
      }))}
    >
      <TextInput
        autoFocus
        multiline
        // The keyboard stays up for a text that is still too short; browsers know only the second.
        submitBehavior="submit"
        blurOnSubmit
        returnKeyType="done"
        accessibilityLabel={title ?? placeholder}
        placeholder={placeholder}
        placeholderTextColor={colors.text.tertiary}
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        style={[
          styles.input,
          {
            minHeight: size.m80,
            marginTop: message ? spacing.md : 0,
            padding: spacing.md,
            borderRadius: borderRadius.md,
            borderColor: colors.border.primary,
            backgroundColor: colors.background.grouped,
            color: colors.text.primary,
            fontFamily: fonts.styleName(fontFamily),
            fontSize: fontSize.body1,
          },
        ]}
      />
    </Dialog>
  );
}

function show({ speaker, ...request }: InputRequest): Promise<InputResult> {
  return new Promise((resolve) => {
    void ModalManager.showModal({
      component: TextEntry,
      props: { ...request, onAnswer: resolve },
      position: 'center',
      speaker,
      backdropDismiss: false,
      onClose: () => resolve({ dismissed: true }),
    });
  });
}

export const InputDialog = { show };

const styles = StyleSheet.create({
  input: { textAlignVertical: 'top', borderWidth: 1, outlineStyle: 'solid', outlineWidth: 0 },
});
