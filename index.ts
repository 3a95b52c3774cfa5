import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { App } from '@/app/App';

AppRegistry.registerComponent('Orvik', () => App);
registerRootComponent(App);
