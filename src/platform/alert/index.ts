import { Alert } from 'react-native';
import type { DrawAlertsBy, ShowAlert } from './types';

export const showAlert: ShowAlert = ({ title, message, buttons, cancelable, onDismiss }) =>
  Alert.alert(title, message, [...buttons], { cancelable, onDismiss });

export const drawAlertsBy: DrawAlertsBy = () => undefined;
