export interface Clipboard {
  write(text: string): Promise<void>;
  /** An empty text when there is none, or when the person lets nobody read it. */
  read(): Promise<string>;
}
