import { View } from 'react-native';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface FaceTitleProps {
  readonly text: string;
  readonly lines?: number;
}

export function FaceTitle({ text, lines = 3 }: FaceTitleProps) {
  const { spacing } = useTheme();
  if (!text) return null;
  return (
    <View style={{ gap: spacing.md }}>
      <OrvikText size="heading1" weight="bold" numberOfLines={lines} accessibilityRole="header">
        {text}
      </OrvikText>
      <Divider />
    </View>
  );
}
