/** The system's launch picture. It goes with the app's first frame; who has something to show makes sure of that. */
export interface LaunchSplash {
  hide(): void;
}
