/** The map of a brand with 2,000 stores in one city, drawn as its card shows it. */
import { AppRegistry, View } from 'react-native';
import type { Place } from '@/data/records/places/place';
import { ClusterMapView } from '@/places/map/ClusterMapView';
import { ThemeProvider } from '@/shared/ui/theme/ThemeProvider';

const STORES = 2000;
const CENTRE = { latitude: 1.32, longitude: 103.82 };

/** Close together in the middle, like shops. */
const places = Array.from({ length: STORES }, (_, index) => {
  const distance = 0.12 * (index / STORES) ** 1.5;
  const angle = index * 2.4;
  const lat = CENTRE.latitude + distance * Math.sin(angle);
  const lng = CENTRE.longitude + distance * Math.cos(angle);
  return { id: String(index), name: `Store ${index}`, lat, lng };
}) as unknown as Place[];

AppRegistry.registerComponent('map', () => () => (
  <ThemeProvider initialMode="light">
    <View style={{ height: 844 }}>
      <ClusterMapView
        places={places}
        initialRegion={{ ...CENTRE, latitudeDelta: 0.05, longitudeDelta: 0.05 }}
        onPlacePress={() => undefined}
      />
    </View>
  </ThemeProvider>
));
AppRegistry.runApplication('map', { rootTag: document.getElementById('root') });
