import { Pressable, StyleSheet, View } from 'react-native';
import type { StyleParts } from '@/forms/inputs/kit/contract';
import type { AddressSuggestion } from '@/location/geocoding/types';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const MOST_ROWS = 5;

interface AddressSuggestionsProps {
  readonly suggestions: readonly AddressSuggestion[];
  readonly onSelect: (suggestion: AddressSuggestion) => void;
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
  suggestion: { structuredFormatting, description },
  styles: parts,
}: {
  readonly suggestion: AddressSuggestion;
  readonly styles?: StyleParts;
}) {
  if (!structuredFormatting) return <OrvikText size="body1">{description}</OrvikText>;
  const { mainText, secondaryText } = structuredFormatting;
  return (
    <>
      <OrvikIcon name="location-2" size="body1" color="tertiary" aria-hidden style={parts?.icon} />
      <View style={[styles.texts, parts?.addressContainer]}>
        <OrvikText size="body1" style={parts?.addressName}>
          {mainText}
        </OrvikText>
        {secondaryText ? (
          <OrvikText size="caption1" color="tertiary" style={parts?.addressDetails}>
            {secondaryText}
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
