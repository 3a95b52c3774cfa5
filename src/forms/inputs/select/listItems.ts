/** Which items a list shows for a search, and in which sections. */
import { getValue, type PlainObject } from '@/core/util/objects';
import type { ListGrouping, ListSection, SelectConfig } from '@/forms/inputs/kit/inputConfigs';

/** A text or a number of an item; anything else has no text. */
export const fieldText = (item: PlainObject | undefined, field: string | undefined): string => {
  // The number 0 becomes '0' and is not taken for missing; true, null or an object gives an empty
  // text.
  const value = field ? item?.[field] : undefined;
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
};

/**
 * An empty path counts as none, so the field is then 'value'.
 */
export const valueField = ({ valueMapping }: SelectConfig): string => valueMapping?.path || 'value';
export const labelField = ({ itemMapping }: SelectConfig): string => itemMapping?.label || 'label';

export function searchItems(config: SelectConfig, query: string): readonly PlainObject[] {
  const items = config.data ?? [];
  if (!query.trim()) return items;
  const { searchFunction, itemMapping } = config;
  if (searchFunction) {
    // Values are compared as texts, so a search that returns '7' finds the item with 7. The order
    // is that of the search function, values without an item are dropped, and of two items with
    // the same value the later one is found.
    const byValue = new Map(items.map((item) => [String(item[valueField(config)]), item]));
    return searchFunction(query).flatMap((value) => {
      const item = byValue.get(String(value));
      return item ? [item] : [];
    });
  }
  // A key that isn't mapped gives an empty text, which can't contain the wanted one, since a blank
  // query has already returned all items.
  const keys = config.searchKeys ?? [labelField(config), itemMapping?.sublabel, itemMapping?.value];
  const wanted = query.trim().toLowerCase();
  return items.filter((item) => keys.some((key) => fieldText(item, key).toLowerCase().includes(wanted)));
}

interface FilledSection {
  readonly key: string;
  readonly title?: string;
  readonly data: readonly PlainObject[];
}

/** Sections without items are left out, and so are items that belong to none. */
export function groupItems(items: readonly PlainObject[], grouping?: ListGrouping | null): FilledSection[] {
  if (!grouping) return items.length > 0 ? [{ key: 'all', data: items }] : [];
  const { field, sections } = grouping;
  // Sections are matched by their key only if none of them has values or is the rest. As soon as
  // one does, a section with neither takes nothing.
  const isByKey = !sections.some((section) => section.values || section.rest);
  const takes = ({ key, values, rest }: ListSection, value: unknown) =>
    !rest && (values ? values.includes(value) : isByKey && key === value);
  const rest = sections.find((section) => section.rest);

  // The first section that takes the value owns the item, so none appears twice. The rest section
  // is asked last, wherever it stands, and without one an unmatched item has no owner and drops
  // out.
  const owned = items.map((item) => {
    const value = getValue(item, field);
    return { item, value, owner: sections.find((section) => takes(section, value)) ?? rest };
  });
  return sections
    .map((section) => {
      const own = owned.filter(({ owner }) => owner === section);
      const { values } = section;
      // Items follow the order of the section's values: with ['b', 'a'], those with 'b' come
      // first, and equal ones keep their order. Sorting in place is fine because filter has made a
      // new array.
      if (values) own.sort((a, b) => values.indexOf(a.value) - values.indexOf(b.value));
      return { key: section.key, title: section.title, data: own.map(({ item }) => item) };
    })
    .filter(({ data }) => data.length > 0);
}
