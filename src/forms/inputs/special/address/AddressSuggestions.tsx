import { Pressable, StyleSheet, View } from 'react-native';
import type { StyleParts } from '@/forms/inputs/kit/contract';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { ShownSuggestion } from './suggestionTexts';

const MOST_ROWS = 5;
/** How many are listed. */
export const countOf = (suggestions: readonly ShownSuggestion[]): number => Math.min(MOST_ROWS, suggestions.length);

interface AddressSuggestionsProps {
  readonly suggestions: readonly ShownSuggestion[];
  readonly onSelect: (suggestion: ShownSuggestion) => void;
  readonly styles?: StyleParts;
}

export function AddressSuggestions({ suggestions, onSelect, styles: parts }: AddressSuggestionsProps) {
  const { colors, spacing, size, borderRadius } = useTheme();
  return (
    <View style={[{ marginVertical: spacing.sm }, parts?.suggestionContainer]}>
      {suggestions.slice(0, MOST_ROWS).map((suggestion) => (
        <Pressable
          key={suggestion.id}
          accessibilityRole="button"
          onPress={() => onSelect(suggestion)}
          style={({ pressed }) => [
            styles.row,
            { gap: spacing.sm, minHeight: size.minHeight, borderRadius: borderRadius.sm, paddingVertical: spacing.xs },
            pressed && { backgroundColor: colors.neutral.level3 },
            parts?.suggestionItem,
          ]}
        >
          <SuggestionTexts suggestion={suggestion} styles={parts} />
        </Pressable>
      ))}
    </View>
  );
}

function SuggestionTexts({
  suggestion: { display, area },
  styles: parts,
}: {
  readonly suggestion: ShownSuggestion;
  readonly styles?: StyleParts;
}) {
  return (
    <>
      <OrvikIcon name="location-2" size="body1" color="tertiary" aria-hidden style={parts?.icon} />
      <View style={[styles.texts, parts?.addressContainer]}>
        <OrvikText size="body1" style={parts?.addressName}>
          {display}
        </OrvikText>
        {area ? (
          <OrvikText size="caption1" color="tertiary" style={parts?.addressDetails}>
            {area}
          </OrvikText>
        ) : null}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  texts: { flexGrow: 1, flexShrink: 1 },
});
