interface WindowSize {
  readonly width: number;
  readonly height: number;
}

/** How much room the app draws into, also behind the system's bars. */
export type UseWindowSize = () => WindowSize;

/** The same for whoever is no component and needs to know it once. */
export type GetWindowSize = () => WindowSize;
