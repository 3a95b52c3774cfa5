export interface PushMessage {
  id?: string;
  data: Record<string, unknown>;
  title?: string;
  body?: string;
  /** The address of the picture that the phone shows with it. */
  imageUrl?: string;
  /** The phone shows it, though the app is in front. */
  isShown?: boolean;
}

export interface Push {
  register(): Promise<string>;
  unregister(): Promise<void>;
  watchToken(listener: (token: string) => void): () => void;
  /** Messages that arrive while the app is in front. */
  watch(listener: (message: PushMessage) => void): () => void;
  /** Messages that arrive while it is not; registered at process start. */
  onBackgroundMessage(handler: (message: PushMessage) => Promise<void>): void;
  /** A message that was pressed while nobody watched, such as the one that started the app. Handed out once. */
  takeUnheardPress(): Promise<PushMessage | null>;
  watchOpened(listener: (message: PushMessage) => void): () => void;
}
