/** A place in a list: whose it is, what it is called, whether it is open, and a way to call there. */
import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Place } from '@/data/records/places/place';
import { formatUnitLevel } from '@/location/addresses/addresses';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikBadge } from '@/shared/ui/controls/OrvikBadge';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { callPlace, getPhoneLink } from './contact';
import { STATUS } from './openingHours';
import { extractTag, getPlaceCountry } from './placeFacts';
import { useOpeningText } from './useOpeningText';

const NO_BREAK_SPACE = '\u00a0';

/** Floor and unit belong together, also where a line ends. */
export function getUnitText(place: Pick<Place, 'addressList'>): string {
  const { level, unit } = place.addressList[0] ?? {};
  const text = formatUnitLevel(level ?? '', unit ?? '', getPlaceCountry(place)) ?? '';
  return text.replaceAll(' ', NO_BREAK_SPACE);
}

interface PlaceListItemProps {
  readonly place: Place;
  readonly onPress: (place: Place) => void;
  readonly fallbackLogoUrl?: string;
  readonly showOpeningStatus?: boolean;
  readonly showPhone?: boolean;
}

export const PlaceListItem = memo(function PlaceListItem({
  place,
  onPress,
  fallbackLogoUrl,
  showOpeningStatus = true,
  showPhone = true,
}: PlaceListItemProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { status, text } = useOpeningText(place);
  const { title, tag } = extractTag(place.name);
  const unit = getUnitText(place);
  const statusText = showOpeningStatus ? text : undefined;
  const isClosed = status.status === STATUS.CLOSED;
  const closed = t('places.openingHours.closed').toLocaleLowerCase();
  const handlePress = useGuardedCallback(() => onPress(place));
  return (
    <View style={[styles.row, { paddingRight: spacing.lg, gap: spacing.sm }]}>
      <Pressable
        accessibilityRole="button"
        onPress={handlePress}
        style={({ pressed }) => [
          styles.main,
          { minHeight: size.m64, paddingVertical: spacing.sm, paddingLeft: spacing.xl, gap: spacing.md },
          pressed && styles.pressed,
        ]}
      >
        <Avatar
          size={size.m40}
          source={place.brand?.logo?.url || fallbackLogoUrl}
          icon={{ name: 'place', type: 'material' }}
          accessibilityLabel=""
        />
        <View style={[styles.texts, { gap: spacing.xxs }]}>
          <OrvikText size="body2" weight="bold" numberOfLines={1} ellipsizeMode="middle">
            {title}
            {unit ? (
              <OrvikText nested size="caption1" weight="normal" color="secondary">
                {`  ${unit}`}
              </OrvikText>
            ) : null}
          </OrvikText>
          {statusText || tag ? (
            <View style={[styles.row, { gap: spacing.sm }]}>
              {statusText ? (
                <OrvikText size="caption2" color="secondary" numberOfLines={1} style={styles.shrinking}>
                  {statusText}
                </OrvikText>
              ) : null}
              {tag ? <OrvikBadge size="xs" variant="outline" color="brand" content={tag} /> : null}
            </View>
          ) : null}
        </View>
        {isClosed ? <OrvikBadge size="sm" color="error" content={closed} /> : null}
      </Pressable>
      {showPhone && status.isOpen && getPhoneLink(place) ? (
        <IconButton
          icon={{ name: 'phone' }}
          variant="clear"
          color="info"
          size={size.minHeight}
          accessibilityLabel={`${t('places.detail.call')}, ${title}`}
          onPress={() => callPlace(place)}
        />
      ) : null}
    </View>
  );
});

/** From where the names begin. */
export function PlaceSeparator() {
  const { spacing, size } = useTheme();
  return (
    <Divider color="secondary" style={{ marginLeft: spacing.xl + size.m40 + spacing.md, marginRight: spacing.xl }} />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1 },
  shrinking: { flexShrink: 1 },
  pressed: { opacity: 0.6 },
});
