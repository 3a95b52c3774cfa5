/**
 * Says whose words follow, where others than the app speak in its look. The frame of whatever comes over a screen draws
 * it, above all that they have written and outside of what scrolls: no text reaches this place.
 */
import { createContext, useContext } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { onOneLine, truncate } from '@/core/util/text';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OrvikText } from './OrvikText';

/** For requests and surfaces that show words. */
export interface Spoken {
  /**
   * Whose they are: the name of the brand whose page speaks, or what they came in where anybody can have written them.
   * The app's own words have none, whoever has called for them.
   */
  readonly speaker?: string;
}

/** Around the content of a modal or a sheet. */
export const SpeakerContext = createContext<string | undefined>(undefined);

/** What doesn't scroll has room for some words of others: more of them would push away who speaks. */
const MOST_SAID = 120;
export const brief = (words: string | undefined, speaker: string | undefined): string | undefined =>
  words && speaker ? truncate(onOneLine(words), MOST_SAID) : words;

interface SpeakerProps {
  /** For what lies in no modal and no sheet. */
  readonly name?: string;
  /** On a whole screen, in line with its title. */
  readonly isBelowTitle?: boolean;
  readonly style?: StyleProp<ViewStyle>;
}

export function Speaker({ name, isBelowTitle = false, style }: SpeakerProps) {
  const around = useContext(SpeakerContext);
  const speaker = name ?? around;
  const { colors, spacing } = useTheme();
  if (!speaker) return null;
  return (
    <View
      style={[
        styles.line,
        { paddingHorizontal: spacing.xl, paddingBottom: spacing.sm },
        !isBelowTitle && [styles.edge, { paddingTop: spacing.sm, borderColor: colors.border.primary }],
        style,
      ]}
    >
      <OrvikText size="caption2" weight="600" style={!isBelowTitle && styles.centred}>
        {speaker}
      </OrvikText>
    </View>
  );
}

const LINE_HEIGHT = 1.36;

/** In a bottom sheet, for whoever says how high that is to be. */
export function useSpeakerHeight(): number {
  const { spacing, fontSize } = useTheme();
  return useContext(SpeakerContext) ? fontSize.caption2 * getFontScale() * LINE_HEIGHT + spacing.sm : 0;
}

const styles = StyleSheet.create({
  line: { alignSelf: 'stretch' },
  edge: { borderBottomWidth: StyleSheet.hairlineWidth },
  centred: { textAlign: 'center' },
});
