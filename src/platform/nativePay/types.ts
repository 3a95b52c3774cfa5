interface NativePayQuery {
  publishableKey: string;
  testEnv: boolean;
  existingPaymentMethodRequired: boolean;
}

/** Whether people can pay with the wallet of the phone’s system. */
export interface NativePay {
  isSupported(query: NativePayQuery): Promise<boolean>;
}
