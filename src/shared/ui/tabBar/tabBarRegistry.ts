/**
 * What the floating tab bar is told: it is drawn once, above all tabs, but the screen in front
 * decides whether it shows and how far it has slid away. Without a screen that registers, there
 * is no bar.
 */
import type { SharedValue } from 'react-native-reanimated';

export interface TabBarSnapshot {
  readonly isVisible: boolean;
  /** How many points the screen in front has scrolled the bar away. */
  readonly scrollOffset: SharedValue<number> | null;
  readonly searchPillActive: boolean;
}

interface Hub {
  readonly routeKey: string;
  readonly scrollOffset: SharedValue<number>;
}

const HIDDEN: TabBarSnapshot = { isVisible: false, scrollOffset: null, searchPillActive: false };

class TabBarRegistry {
  private hub: Hub | null = null;
  private readonly suppressors = new Set<string>();
  private searchPillActive = false;
  private readonly listeners = new Set<() => void>();
  private snapshot = HIDDEN;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  readonly getSnapshot = (): TabBarSnapshot => this.snapshot;

  registerHub(routeKey: string, scrollOffset: SharedValue<number>): void {
    this.hub = { routeKey, scrollOffset };
    this.update();
  }

  /** Does nothing for a screen that has lost the bar to another. */
  clearHub(routeKey: string): void {
    if (this.hub?.routeKey !== routeKey) return;
    this.hub = null;
    this.update();
  }

  /** Hides the bar until the same key is given back. */
  suppress(key: string): void {
    this.suppressors.add(key);
    this.update();
  }

  unsuppress(key: string): void {
    this.suppressors.delete(key);
    this.update();
  }

  setSearchPillActive(active: boolean): void {
    this.searchPillActive = active;
    this.update();
  }

  __reset(): void {
    this.hub = null;
    this.suppressors.clear();
    this.searchPillActive = false;
    this.listeners.clear();
    this.snapshot = HIDDEN;
  }

  private update(): void {
    const next: TabBarSnapshot = {
      isVisible: this.hub !== null && this.suppressors.size === 0,
      scrollOffset: this.hub?.scrollOffset ?? null,
      searchPillActive: this.searchPillActive,
    };
    const { isVisible, scrollOffset, searchPillActive } = this.snapshot;
    const isSame =
      next.isVisible === isVisible && next.scrollOffset === scrollOffset && next.searchPillActive === searchPillActive;
    if (isSame) return;
    this.snapshot = next;
    for (const listener of [...this.listeners]) listener();
  }
}

export const tabBarRegistry = new TabBarRegistry();
