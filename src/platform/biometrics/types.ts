export interface BiometricSensor {
  available: boolean;
  /** "FaceID", "TouchID", "Biometrics"; absent where only a passcode protects the phone. */
  biometryType?: string;
  error?: string;
}

export interface BiometricPromptRequest {
  promptMessage: string;
  cancelButtonText?: string;
  /** Offers the phone's passcode inside the same prompt. */
  allowDeviceCredentials?: boolean;
}

export interface Biometrics {
  sensor(options?: { allowDeviceCredentials?: boolean }): Promise<BiometricSensor>;
  prompt(request: BiometricPromptRequest): Promise<{ success: boolean; error?: string }>;
}
