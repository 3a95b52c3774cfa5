/** The system's launch picture, which stays until the app takes over. */
export interface LaunchSplash {
  keep(): void;
  hide(): void;
}
