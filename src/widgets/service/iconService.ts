/** Knows the icons that widgets can name, for whoever chooses one. */
import { getIconNames, hasIcon, type IconType } from '@/shared/ui/primitives/OrvikIcon';

const MOST_KEPT = 1000;
const OWN = 'tesvo';
const MATERIAL = 'material';

/** By parts of their names; the first that fits. */
const CATEGORIES: Readonly<Record<string, readonly string[]>> = {
  navigation: ['nav', 'arrow', 'chevron'],
  action: ['add', 'edit', 'delete'],
  communication: ['phone', 'mail', 'message'],
  general: [''],
};
/** What else people call them, by parts of their names. */
const TAGS: ReadonlyArray<readonly [parts: readonly string[], tags: readonly string[]]> = [
  [
    ['user', 'person'],
    ['user', 'profile'],
  ],
  [
    ['home', 'house'],
    ['home', 'navigation'],
  ],
  [
    ['search', 'find'],
    ['search', 'discovery'],
  ],
];

interface IconFacts {
  readonly name: string;
  readonly type: IconType;
  readonly category: string;
  readonly tags: readonly string[];
}

const describe = (name: string, type: IconType): IconFacts => {
  const isNamed = (parts: readonly string[]) => parts.some((part) => name.includes(part));
  const [category = ''] = Object.entries(CATEGORIES).find(([, parts]) => isNamed(parts)) ?? [];
  return { name, type, category, tags: [type, ...TAGS.flatMap(([parts, tags]) => (isNamed(parts) ? tags : []))] };
};

export class IconService {
  /** The one that was read longest ago comes first. */
  private readonly kept = new Map<string, { readonly facts: IconFacts; readonly reads: number }>();

  hasIcon(name: string, type: IconType = OWN): boolean {
    return hasIcon(name, type);
  }

  getIcon(name: string, type: IconType = OWN): IconFacts | null {
    const key = `${type}:${name}`;
    const known = this.kept.get(key);
    if (!known && !hasIcon(name, type)) return null;
    const { facts, reads } = known ?? { facts: describe(name, type), reads: 0 };
    this.kept.delete(key);
    const [oldest] = this.kept.keys();
    if (this.kept.size >= MOST_KEPT && oldest !== undefined) this.kept.delete(oldest);
    this.kept.set(key, { facts, reads: reads + 1 });
    return facts;
  }

  getIconUri(name: string, type: IconType = OWN): string {
    return `${type === OWN ? OWN : MATERIAL}://${name}`;
  }

  /** Whether there is one. */
  preloadIcon(name: string, type: IconType = OWN): boolean {
    return this.getIcon(name, type) !== null;
  }

  /** The app's own first. */
  searchIcons(query: string, type?: IconType): readonly IconFacts[] {
    const wanted = query.toLowerCase();
    return (type ? [type] : [OWN, MATERIAL]).flatMap((set) =>
      getIconNames(set)
        .filter((name) => name.toLowerCase().includes(wanted))
        .map((name) => describe(name, set)),
    );
  }

  getAvailableCategories(): readonly string[] {
    return Object.keys(CATEGORIES);
  }

  getIconsByCategory(category: string): readonly IconFacts[] {
    return this.searchIcons('').filter((icon) => icon.category === category);
  }

  getCacheStats() {
    const totalAccess = [...this.kept.values()].reduce((sum, { reads }) => sum + reads, 0);
    return { size: this.kept.size, totalAccess };
  }

  clearCache(): void {
    this.kept.clear();
  }
}
