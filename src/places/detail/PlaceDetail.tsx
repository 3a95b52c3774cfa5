/** One place with all that leads there: whether it is open, where it is, its hours, the way and the telephone. */
import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { resolveAddress } from '@/core/addresses/addresses';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatPhone } from '@/core/phone/mobileNumber';
import type { Place } from '@/data/records/places/place';
import type { TravelTime } from '@/location/caches';
import { TransportMode } from '@/location/types';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Avatar } from '@/shared/ui/controls/Avatar';
import { Header } from '@/shared/ui/headers/Header';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { extractTag } from '../placeFacts';
import { formatDuration } from '../travelTexts';
import { callPlace, getPhoneLink } from './contact';
import { getUnitText, PlaceState } from './PlaceHeading';
import { useOpeningText } from './useOpeningText';
import { getWeekRows } from './weekHours';

const EMITTER = 'PlaceDetail';
/** Nobody sets out for a store that is two hours away. */
const LONGEST_WAY = 7200;

interface PlaceDetailProps {
  readonly place: Place;
  readonly cardId?: string;
  readonly fallbackLogoUrl?: string;
  readonly eta?: TravelTime | null;
  readonly onClose: () => void;
  readonly onEdit?: () => void;
  /** Without it there is no way to the place. */
  readonly onNavigate?: () => void;
  readonly onLongPressNavigate?: () => void;
}

export function PlaceDetail({
  place,
  cardId,
  fallbackLogoUrl,
  eta,
  onClose,
  onEdit,
  onNavigate,
  onLongPressNavigate,
}: PlaceDetailProps) {
  const { t } = useTranslation();
  const { spacing, size } = useTheme();
  const { text: statusText } = useOpeningText(place);
  const unit = getUnitText(place);
  const [address] = place.addressList;
  const addressLine = address?.short || address?.formatted || resolveAddress(address).short;
  const [phone] = place.phoneList;
  const phoneText = phone?.fullNumber ? formatPhone(phone.fullNumber).formattedValue : phone?.number;
  const hours = useMemo(() => getWeekRows(place.openingHours), [place]);
  const isReachable = onNavigate && !eta?.atPlace && (eta?.duration ?? 0) < LONGEST_WAY;

  // Two of them share a line.
  const half = [styles.fill, { paddingHorizontal: spacing.md }];

  const opened = useRef({ id: place.id, cardId, distance: eta?.distance });
  useEffect(() => {
    emitSystemEvent(Events.PLACE_VIEW, opened.current, undefined, EMITTER);
  }, []);

  const navigate = () => {
    emitSystemEvent(Events.PLACE_NAVIGATE, { id: place.id, cardId, mode: eta?.mode ?? 'default' }, undefined, EMITTER);
    onNavigate?.();
  };
  return (
    <>
      <Header
        kind="sheet"
        title={extractTag(place.name).title}
        action={
          place.custom && onEdit
            ? { icon: { name: 'edit' }, accessibilityLabel: t('buttons.edit'), onPress: onEdit }
            : undefined
        }
        onLeave={onClose}
      />
      <View style={{ paddingTop: spacing.sm, paddingHorizontal: spacing.xl, gap: spacing.lg }}>
        <View style={[styles.top, { gap: spacing.md }]}>
          <Avatar
            size={size.m44}
            source={place.brand?.logo?.url || fallbackLogoUrl}
            icon={{ name: 'map' }}
            accessibilityLabel=""
          />
          <View style={[styles.fill, { gap: spacing.xxs }]}>
            {unit ? <OrvikText>{unit}</OrvikText> : null}
            <PlaceState place={place} text={statusText} />
          </View>
        </View>
        <View style={{ gap: spacing.md }}>
          {phoneText ? <Fact icon="phone" text={phoneText} /> : null}
          {addressLine ? <Fact icon="location-2" text={addressLine} /> : null}
          {hours.length > 0 ? (
            <View style={[styles.fact, { gap: spacing.md }]}>
              <Sign name="clock" />
              <View style={[styles.fill, { gap: spacing.xxs }]}>
                {hours.map(({ label, times }) => (
                  <View key={label} style={[styles.hours, { gap: spacing.md }]}>
                    <OrvikText size="body1" color="secondary" style={styles.days}>
                      {label}
                    </OrvikText>
                    <OrvikText size="body1" style={styles.times}>
                      {times.length > 0 ? times.join('\n') : t('places.filter.closed')}
                    </OrvikText>
                  </View>
                ))}
              </View>
            </View>
          ) : null}
        </View>
        <View style={[styles.buttons, { gap: spacing.md }]}>
          {isReachable ? (
            <OrvikButton
              size="lg"
              icon={signOf(eta)}
              title={eta ? formatDuration(eta.duration, t) : t('places.detail.getDirections')}
              accessibilityLabel={
                eta ? t('places.eta.directions', { time: formatDuration(eta.duration, t) }) : undefined
              }
              onPress={navigate}
              onLongPress={onLongPressNavigate}
              style={half}
            />
          ) : null}
          {getPhoneLink(place) ? (
            <OrvikButton
              size="lg"
              variant={isReachable ? 'outline' : 'solid'}
              color={isReachable ? 'primary' : 'brand'}
              icon={{ name: 'phone' }}
              title={t('places.detail.call')}
              onPress={() => callPlace(place)}
              style={half}
            />
          ) : null}
        </View>
      </View>
    </>
  );
}

const signOf = (eta?: TravelTime | null) =>
  eta
    ? { name: eta.mode === TransportMode.WALKING ? 'directions_walk' : 'directions_car', type: 'material' }
    : { name: 'direction' };

const Sign = ({ name }: { readonly name: string }) => (
  <OrvikIcon name={name} size="title1" color="tertiary" accessible={false} aria-hidden />
);

function Fact({ icon, text }: { readonly icon: string; readonly text: string }) {
  const { spacing } = useTheme();
  return (
    <View style={[styles.fact, { gap: spacing.md }]}>
      <Sign name={icon} />
      <OrvikText size="body1" numberOfLines={2} selectable style={styles.fill}>
        {text}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  buttons: { flexDirection: 'row' },
  fact: { flexDirection: 'row', alignItems: 'flex-start' },
  hours: { flexDirection: 'row', justifyContent: 'space-between' },
  days: { flexShrink: 0, maxWidth: '50%' },
  times: { textAlign: 'right', flexShrink: 1 },
});
