/** Rows that can be swiped away, one of which its owner will not let go. */
import { useState } from 'react';
import { ListItem } from '@/shared/ui/controls/ListItem';
import { SwipeableListProvider } from '@/shared/ui/lists/SwipeableList';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { Section } from './parts';

const PLACES = ['Harbour Lane', 'Old Mill', 'Refuses to go', 'Never swiped'];

export function Swipes() {
  const { colors } = useTheme();
  const [places, setPlaces] = useState(PLACES);
  const remove = async (place: string) => {
    if (place === 'Refuses to go') throw new Error('Still needed');
    setPlaces((now) => now.filter((other) => other !== place));
  };
  return (
    <Section title="Swipe to delete">
      <SwipeableListProvider>
        {places.map((place) => (
          <SwipeableRow key={place} enabled={place !== 'Never swiped'} onDelete={() => remove(place)}>
            <ListItem
              title={place}
              icon={{ name: 'storefront', type: 'material' }}
              style={{ backgroundColor: colors.background.elevated }}
            />
          </SwipeableRow>
        ))}
      </SwipeableListProvider>
    </Section>
  );
}
