import 'react-native-gesture-handler';
import '@/app/failures';
import '@/app/entry';
import { registerRootComponent } from 'expo';
import { lazy } from 'react';
import { AppRegistry } from 'react-native';
import { AppWithErrorBoundary } from '@/app/App';
import '@/platform/standIns/install';

// The page of all controls, for work on the UI kit; a production bundle has neither it nor the question.
const Root =
  __DEV__ && process.env.EXPO_PUBLIC_GALLERY ? lazy(() => import('@/shared/ui/gallery/Gallery')) : AppWithErrorBoundary;

AppRegistry.registerComponent('Orvik', () => AppWithErrorBoundary);
registerRootComponent(Root);
