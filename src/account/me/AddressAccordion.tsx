/** The addresses of a profile, which spring open together and close at once. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import type { Address } from '@/data/records/person/contact';
import { getAddressIcon } from '@/settings/person/addressTypes';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { SPRING_EXPAND } from '@/shared/ui/theme/motion';

interface AddressAccordionProps {
  readonly addresses: readonly Address[];
  readonly isExpanded: boolean;
}

export function AddressAccordion({ addresses, isExpanded }: AddressAccordionProps) {
  const isStill = useReducedMotion();
  const progress = useSharedValue(isExpanded ? 1 : 0);
  useEffect(() => {
    progress.value = isExpanded && !isStill ? withSpring(1, SPRING_EXPAND) : Number(isExpanded);
  }, [progress, isExpanded, isStill]);
  return (
    <View aria-hidden={!isExpanded}>
      {addresses.map((address) => (
        <AddressRow key={address.id} address={address} progress={progress} />
      ))}
    </View>
  );
}

interface AddressRowProps {
  readonly address: Address;
  readonly progress: SharedValue<number>;
}

function AddressRow({ address, progress }: AddressRowProps) {
  const [height, setHeight] = useState(0);
  const clipped = useAnimatedStyle(() => ({ height: height * progress.value, opacity: Math.min(1, progress.value) }));
  return (
    <Animated.View style={[styles.clipped, clipped]}>
      <View
        // Rounding alone must not lay it out anew.
        onLayout={({ nativeEvent: { layout } }) =>
          setHeight((known) => (Math.abs(layout.height - known) > 1 ? layout.height : known))
        }
        style={styles.whole}
      >
        <ListItem
          icon={{ name: getAddressIcon(address), size: 'caption1', color: 'tertiary' }}
          title={address.short || address.formatted || ''}
          titleProps={{ size: 'body1', color: 'secondary' }}
        />
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  clipped: { overflow: 'hidden' },
  whole: { position: 'absolute', top: 0, left: 0, right: 0 },
});
