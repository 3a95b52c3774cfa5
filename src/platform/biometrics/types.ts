export interface BiometricSensor {
  available: boolean;
  /** "FaceID", "TouchID", "Biometrics"; absent where only a passcode protects the phone. */
  biometryType?: string;
  error?: string;
}

interface BiometricPromptRequest {
  promptMessage: string;
  /** Text of the way to the passcode, where the prompt has a button for it. */
  fallbackPromptMessage?: string;
  cancelButtonText?: string;
  /** Offers the phone's passcode inside the same prompt. */
  allowDeviceCredentials?: boolean;
}

export interface Biometrics {
  /** Counts a phone that only has a passcode as available, unless device credentials are refused. */
  sensor(options?: { allowDeviceCredentials?: boolean }): Promise<BiometricSensor>;
  prompt(request: BiometricPromptRequest): Promise<{ success: boolean; error?: string }>;
}
