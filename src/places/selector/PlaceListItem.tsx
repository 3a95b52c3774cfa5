/** A place in a list: whose it is, what it is called, whether it is open, and a way to call there. */
import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { resolveAddress } from '@/core/addresses/addresses';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Place } from '@/data/records/places/place';
import { useFocusAgain } from '@/platform/focusTrap';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { Divider } from '@/shared/ui/controls/Divider';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { callPlace, getPhoneLink } from '../detail/contact';
import { PlaceHeading } from '../detail/PlaceHeading';
import { useOpeningText } from '../detail/useOpeningText';
import { extractTag } from '../placeFacts';
import { formatDistance } from '../travelTexts';

interface PlaceListItemProps {
  readonly place: Place;
  readonly onPress: (place: Place) => void;
  readonly fallbackLogoUrl?: string;
  readonly showOpeningStatus?: boolean;
  readonly showPhone?: boolean;
  /** Its address, and how far it is where that is known. */
  readonly showWhereabouts?: boolean;
  /** Metres. */
  readonly distance?: number;
  /** People come back from it. */
  readonly wasOpened?: boolean;
}

export const PlaceListItem = memo(function PlaceListItem({
  place,
  onPress,
  fallbackLogoUrl,
  showOpeningStatus = true,
  showPhone = true,
  showWhereabouts = false,
  distance,
  wasOpened = false,
}: PlaceListItemProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { status, text } = useOpeningText(place);
  const { title } = extractTag(place.name);
  const handlePress = useGuardedCallback(() => onPress(place));
  const [address] = place.addressList;
  const whereabouts = [
    address && (resolveAddress(address).short || address.formatted),
    distance === undefined ? undefined : formatDistance(distance, t),
  ];
  const canCall = showPhone && status.isOpen && getPhoneLink(place) !== undefined;
  return (
    // The receiver's own margin stands at the edge.
    <View style={[styles.row, { paddingRight: canCall ? spacing.lg : spacing.xl, gap: spacing.sm }]}>
      <Pressable
        ref={useFocusAgain(wasOpened)}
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
          icon={{ name: 'location-2' }}
          accessibilityLabel=""
        />
        <PlaceHeading
          place={place}
          statusText={showOpeningStatus ? text : undefined}
          whereabouts={showWhereabouts ? whereabouts.filter(Boolean).join(' · ') : undefined}
        />
      </Pressable>
      {canCall ? (
        <IconButton
          icon={{ name: 'phone' }}
          variant="clear"
          color="info"
          size={size.minHeight}
          accessibilityLabel={listTexts(t('places.detail.call'), title)}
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
  pressed: { opacity: 0.6 },
});
