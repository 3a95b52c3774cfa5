import {
  AuthenticationType,
  authenticateAsync,
  getEnrolledLevelAsync,
  SecurityLevel,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';
import { Platform } from 'react-native';
import type { Biometrics } from './types';

async function biometryType(): Promise<string> {
  if (Platform.OS !== 'ios') return 'Biometrics';
  const types = await supportedAuthenticationTypesAsync();
  return types.includes(AuthenticationType.FACIAL_RECOGNITION) ? 'FaceID' : 'TouchID';
}

export const biometrics: Biometrics = {
  sensor: async ({ allowDeviceCredentials = true } = {}) => {
    const level = await getEnrolledLevelAsync();
    if (level >= SecurityLevel.BIOMETRIC_WEAK) return { available: true, biometryType: await biometryType() };
    return { available: allowDeviceCredentials && level === SecurityLevel.SECRET };
  },
  prompt: async ({ promptMessage, fallbackPromptMessage, cancelButtonText, allowDeviceCredentials = true }) => {
    const result = await authenticateAsync({
      promptMessage,
      fallbackLabel: fallbackPromptMessage,
      cancelLabel: cancelButtonText,
      disableDeviceFallback: !allowDeviceCredentials,
    });
    return result.success ? { success: true } : { success: false, error: result.error };
  },
};
