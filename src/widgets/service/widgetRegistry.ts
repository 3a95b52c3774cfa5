/** What the widgets of all cards are, as far as the person has opened them. */
import type { WidgetDefinition } from '../types';

/** The higher order first, then by name. */
const byPlace = (one: WidgetDefinition, other: WidgetDefinition): number =>
  other.order - one.order || one.key.localeCompare(other.key);

export class WidgetRegistry {
  private readonly definitions = new Map<string, WidgetDefinition>();

  /** The latest counts: a program changes its widgets while the app runs. */
  register(definition: WidgetDefinition): void {
    this.definitions.set(definition.id, definition);
  }

  /** Whether there was one. */
  unregister(id: string): boolean {
    return this.definitions.delete(id);
  }

  get(id: string): WidgetDefinition | null {
    return this.definitions.get(id) ?? null;
  }

  has(id: string): boolean {
    return this.definitions.has(id);
  }

  getByKind(kind: string): readonly WidgetDefinition[] {
    return [...this.definitions.values()].filter((definition) => definition.kind === kind).sort(byPlace);
  }

  getAll(): readonly WidgetDefinition[] {
    return [...this.definitions.values()].sort(
      (one, other) => one.kind.localeCompare(other.kind) || byPlace(one, other),
    );
  }
}
