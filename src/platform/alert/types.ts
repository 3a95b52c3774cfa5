export interface AlertButton {
  readonly text: string;
  readonly style?: 'default' | 'cancel' | 'destructive';
  /** The way on, where there are several. iPhones and browsers make it stand out. */
  readonly isPreferred?: boolean;
  readonly onPress?: () => void;
}

export interface AlertRequest {
  readonly title: string;
  readonly message: string;
  /** One to three; a phone shows no more. */
  readonly buttons: readonly AlertButton[];
  /** The person may close it without a button, which `onDismiss` reports. */
  readonly cancelable: boolean;
  readonly onDismiss?: () => void;
}

/** Shows the system's own alert above everything else. */
export type ShowAlert = (request: AlertRequest) => void;

/** Hands in who draws alerts where no system does; a phone draws them itself. */
export type DrawAlertsBy = (draw: ShowAlert) => void;
