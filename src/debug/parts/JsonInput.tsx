import { View } from 'react-native';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { MONOSPACE } from './frame';

interface JsonInputProps {
  readonly label: string;
  readonly value: string;
  readonly onChange: (text: string) => void;
}

export function JsonInput({ label, value, onChange }: JsonInputProps) {
  const { colors, spacing, borderRadius } = useTheme();
  return (
    <View style={{ padding: spacing.md, borderRadius: borderRadius.sm, backgroundColor: colors.background.grouped }}>
      <AdaptiveTextInput
        multiline
        value={value}
        onChangeText={onChange}
        accessibilityLabel={label}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        style={{ fontFamily: MONOSPACE }}
      />
    </View>
  );
}
