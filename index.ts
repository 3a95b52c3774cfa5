import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { App } from '@/app/App';
import '@/platform/standIns/install';

AppRegistry.registerComponent('Orvik', () => App);
registerRootComponent(App);
