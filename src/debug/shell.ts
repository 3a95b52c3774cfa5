/** What only the app's shell knows of itself. The dashboard's area hands it in before the dashboard is drawn. */
export interface ShellTools {
  /** Whether the system lets the app run while nobody uses it. */
  readonly getBackgroundStatus: () => Promise<string>;
  readonly getVersions: () => Readonly<Record<string, unknown>>;
  /** What is taken over once from the former generation of the app. */
  readonly takeovers: readonly Takeover[];
}

interface Takeover {
  readonly name: string;
  readonly isDone: () => boolean;
  /** The next start tries again. */
  readonly reset: () => void;
}

let tools: ShellTools | null = null;

export function setShellTools(given: ShellTools): void {
  tools = given;
}

export const getShellTools = (): ShellTools | null => tools;
