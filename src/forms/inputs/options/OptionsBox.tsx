/** Places the options of a list below each other, in rows that wrap, or in one that scrolls. */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import type { InputStyles, StyleParts } from '@/forms/inputs/kit/contract';
import type { OptionsDirection } from '@/forms/inputs/kit/inputConfigs';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface OptionsBoxProps {
  readonly direction?: OptionsDirection;
  readonly readOnly?: boolean;
  /** One of several, or any of them. */
  readonly role?: 'radiogroup' | 'group';
  /** The list's name for screen readers. */
  readonly label?: string;
  readonly styles?: InputStyles;
  readonly children: ReactNode;
}

export function OptionsBox({
  direction = 'vertical',
  readOnly = false,
  role = 'group',
  label,
  styles: parts = {},
  children,
}: OptionsBoxProps) {
  const { spacing } = useTheme();
  const named = { role, 'aria-label': label };
  if (direction === 'carousel') {
    const row = { flexDirection: 'row', alignItems: 'stretch', gap: spacing.md, padding: spacing.md } as const;
    return (
      <ScrollView
        {...named}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={[row, parts.optionsContainer, parts.optionsCarousel]}
      >
        {children}
      </ScrollView>
    );
  }
  const placed =
    direction === 'horizontal'
      ? ({ flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.md, rowGap: spacing.sm } as const)
      : { gap: spacing.sm };
  return (
    <View
      {...named}
      pointerEvents={readOnly ? 'none' : 'auto'}
      style={[{ padding: spacing.md }, placed, parts.optionsContainer]}
    >
      {children}
    </View>
  );
}

/** The option item's parts as the styles of an input name them. */
export const optionParts = (parts: InputStyles = {}): StyleParts => ({
  wrapper: parts.optionWrapper,
  container: parts.optionContainer,
  content: parts.optionContent,
  image: parts.optionImage,
  icon: parts.optionIcon,
  textContainer: parts.optionTextContainer,
  labelContainer: parts.optionLabelContainer,
  label: parts.optionLabel,
  sublabel: parts.optionSublabel,
  tip: parts.optionTip,
  tag: parts.optionTag,
});
