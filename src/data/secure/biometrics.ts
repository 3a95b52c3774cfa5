import { logger } from '@/core/log/logger';
import { biometrics } from '@/platform/biometrics';

export const BiometryTypes = { TouchID: 'TouchID', FaceID: 'FaceID', Biometrics: 'Biometrics' } as const;
export type BiometryTypes = (typeof BiometryTypes)[keyof typeof BiometryTypes];

export const BiometricErrorCode = {
  CANCELLED: 'BIOMETRIC_CANCELLED',
  NOT_AVAILABLE: 'BIOMETRIC_NOT_AVAILABLE',
  FAILED: 'BIOMETRIC_FAILED',
} as const;
export type BiometricErrorCode = (typeof BiometricErrorCode)[keyof typeof BiometricErrorCode];

interface BiometricAvailability {
  isAvailable: boolean;
  biometryType?: string;
  error?: string;
}
interface BiometricOptions {
  promptMessage?: string;
  fallbackPromptMessage?: string;
  cancelButtonText?: string;
  allowDeviceCredentials?: boolean;
}
interface BiometricResult {
  success: boolean;
  error?: string;
  errorCode?: BiometricErrorCode;
  biometryType?: string;
  fallbackAvailable: boolean;
}

const DISPLAY_NAMES: Readonly<Record<string, string>> = {
  [BiometryTypes.TouchID]: 'Touch ID',
  [BiometryTypes.FaceID]: 'Face ID',
  [BiometryTypes.Biometrics]: 'Fingerprint',
};

const log = logger('BiometricService');
const messageOf = (cause: unknown): string => (cause instanceof Error ? cause.message : '');

/** Confirms that the phone's owner is there. Failures are part of the result. */
export class BiometricService {
  static async isAvailable(): Promise<BiometricAvailability> {
    try {
      // A phone that has only a passcode can confirm a payment, too.
      const { available, biometryType, error } = await biometrics.sensor({ allowDeviceCredentials: true });
      return { isAvailable: available, ...(biometryType && { biometryType }), ...(error && { error }) };
    } catch (cause) {
      log.warn('Biometric sensor check failed', {}, cause);
      return { isAvailable: false, error: messageOf(cause) || 'Unknown error' };
    }
  }

  static async authenticate(options: BiometricOptions = {}): Promise<BiometricResult> {
    const { isAvailable, biometryType, error: reason } = await BiometricService.isAvailable();
    const failed = (error: string, errorCode: BiometricErrorCode): BiometricResult => ({
      success: false,
      error,
      errorCode,
      ...(biometryType && { biometryType }),
      fallbackAvailable: true,
    });
    if (!isAvailable)
      return failed(reason || 'Biometric authentication not available', BiometricErrorCode.NOT_AVAILABLE);
    try {
      const { success, error } = await biometrics.prompt({
        promptMessage: options.promptMessage || 'Authenticate to continue',
        fallbackPromptMessage: options.fallbackPromptMessage || 'Use device passcode',
        cancelButtonText: options.cancelButtonText || 'Cancel',
        allowDeviceCredentials: options.allowDeviceCredentials !== false,
      });
      if (success) return { success: true, ...(biometryType && { biometryType }), fallbackAvailable: false };
      const text = error || 'Authentication failed';
      return failed(text, BiometricService.classifyError(text));
    } catch (cause) {
      log.warn('Biometric prompt failed', {}, cause);
      return failed(messageOf(cause) || 'Authentication error', BiometricErrorCode.FAILED);
    }
  }

  static getBiometryDisplayName(type?: string | null): string {
    return DISPLAY_NAMES[type ?? ''] ?? 'Biometric Authentication';
  }

  static classifyError(message = '', notAvailable = false): BiometricErrorCode {
    if (notAvailable) return BiometricErrorCode.NOT_AVAILABLE;
    return message.toLowerCase().includes('cancel') ? BiometricErrorCode.CANCELLED : BiometricErrorCode.FAILED;
  }
}
