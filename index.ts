import 'react-native-gesture-handler';
import '@/app/developerLog';
import '@/app/failures';
import '@/app/entry';
import { registerRootComponent } from 'expo';
import { lazy } from 'react';
import { AppRegistry } from 'react-native';
import { AppWithErrorBoundary } from '@/app/App';
import '@/platform/standIns/install';
import { loadIcons } from '@/shared/ui/primitives/OrvikIcon';
import { loadTextFonts } from '@/shared/ui/theme/fonts';

// The page of all controls, for work on the UI kit; a production bundle has neither it nor the question.
const Root =
  __DEV__ && process.env.EXPO_PUBLIC_GALLERY ? lazy(() => import('@/app/gallery/Gallery')) : AppWithErrorBoundary;

// A browser fetches them while the splash is shown; a phone has them.
void loadTextFonts();
void loadIcons();

// Expo starts the app as "main" wherever it runs; for everybody else the root has the app's name.
AppRegistry.registerComponent('Orvik', () => AppWithErrorBoundary);
registerRootComponent(Root);
