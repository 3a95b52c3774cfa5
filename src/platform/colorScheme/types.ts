/** The system's colours as they are now; null where the system has no opinion. */
export type ReadColorScheme = () => 'light' | 'dark' | null;
