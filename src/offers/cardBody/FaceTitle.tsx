import { View } from 'react-native';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function FaceTitle({ text }: { readonly text: string }) {
  const { spacing } = useTheme();
  if (!text) return null;
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikText size="heading1" weight="bold" numberOfLines={3} accessibilityRole="header">
        {text}
      </OrvikText>
      <Divider />
    </View>
  );
}
