/** What a place is called, with its floor, its state and its tag, for a row. */
import { StyleSheet, View } from 'react-native';
import { formatUnitLevel } from '@/core/addresses/addresses';
import type { Place } from '@/data/records/places/place';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { extractTag, getPlaceCountry } from '../placeFacts';
import { PlaceLocationTag } from './PlaceLocationTag';

const NO_BREAK_SPACE = '\u00a0';

/** Floor and unit belong together, also where a line ends. */
export function getUnitText(place: Place): string {
  const { level, unit } = place.addressList[0] ?? {};
  const text = formatUnitLevel(level ?? '', unit ?? '', getPlaceCountry(place)) ?? '';
  return text.replaceAll(' ', NO_BREAK_SPACE);
}

interface PlaceHeadingProps {
  readonly place: Place;
  readonly statusText?: string;
  readonly whereabouts?: string;
}

export function PlaceHeading({ place, statusText, whereabouts }: PlaceHeadingProps) {
  const { spacing, isNarrow } = useTheme();
  const unit = whereabouts ? '' : getUnitText(place);
  return (
    <View style={[styles.fill, { gap: spacing.xxs }]}>
      <OrvikText size="body2" weight="bold" numberOfLines={isNarrow ? 3 : 2} ellipsizeMode="middle">
        {extractTag(place.name).title}
        {unit ? (
          <OrvikText nested size="caption1" weight="normal" color="secondary">
            {`  ${unit}`}
          </OrvikText>
        ) : null}
      </OrvikText>
      {whereabouts ? (
        <OrvikText size="caption2" numberOfLines={2} color="secondary">
          {whereabouts}
        </OrvikText>
      ) : null}
      <PlaceState place={place} text={statusText} />
    </View>
  );
}

interface PlaceStateProps {
  readonly place: Place;
  readonly text?: string;
}

/** Whether it is open, and what its name says in brackets. */
export function PlaceState({ place, text }: PlaceStateProps) {
  const { spacing, isNarrow } = useTheme();
  if (!text && !extractTag(place.name).tag) return null;
  return (
    <View style={[styles.line, isNarrow && styles.wrapped, { gap: spacing.sm }]}>
      {text ? (
        <OrvikText size="caption2" numberOfLines={isNarrow ? 2 : 1} color="secondary" style={styles.shrinking}>
          {text}
        </OrvikText>
      ) : null}
      <PlaceLocationTag placeName={place.name} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center' },
  wrapped: { flexWrap: 'wrap' },
  shrinking: { flexShrink: 1 },
});
