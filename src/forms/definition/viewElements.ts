/**
 * The elements of a form's view, as definitions hold them: names of fields, fields with settings
 * of their own, and sections, rows and lists that hold more elements. Card forms place, hide and
 * enrich fields in them before a form is made of it.
 */
import { isObject, type PlainObject } from '@/core/util/objects';

/** Any object with a `renderType` lays out others; its `name` is no field's. */
export type LayoutElement = PlainObject & {
  readonly renderType: unknown;
  readonly name?: string;
  readonly title?: string;
  readonly elements?: readonly ViewElement[];
};
type FieldElement = PlainObject & { readonly name?: unknown; readonly field?: unknown };
export type ViewElement = string | LayoutElement | FieldElement;
type Leaf = string | FieldElement;

type Elements = readonly ViewElement[];

export const isLayoutElement = (element: unknown): element is LayoutElement =>
  isObject(element) && 'renderType' in element;

export function getViewFieldName(element: ViewElement): string | undefined {
  if (typeof element === 'string') return element;
  if (isLayoutElement(element)) return undefined;
  return [element.name, element.field].find((name): name is string => typeof name === 'string');
}

/** In the order of the document; layout elements are entered, never asked about. */
export function findInViewElements(elements: Elements, predicate: (element: Leaf) => boolean): Leaf | undefined {
  for (const element of elements) {
    if (!isLayoutElement(element)) {
      if (predicate(element)) return element;
    } else if (Array.isArray(element.elements)) {
      const found = findInViewElements(element.elements, predicate);
      if (found !== undefined) return found;
    }
  }
  return undefined;
}

/** Where `change` gives nothing the element stays as it is. */
export function mapViewElements(
  elements: Elements,
  change: (element: Leaf) => ViewElement | null | undefined,
): ViewElement[] {
  return elements.map((element) => {
    if (!isLayoutElement(element)) return change(element) ?? element;
    return Array.isArray(element.elements)
      ? { ...element, elements: mapViewElements(element.elements, change) }
      : element;
  });
}

export function filterViewElements(
  elements: Elements,
  predicate: (element: Leaf) => boolean,
  { pruneEmptyLayouts = true }: { pruneEmptyLayouts?: boolean } = {},
): ViewElement[] {
  return elements.flatMap((element): ViewElement[] => {
    if (!isLayoutElement(element)) return predicate(element) ? [element] : [];
    if (!Array.isArray(element.elements)) return [element];
    const kept = filterViewElements(element.elements, predicate, { pruneEmptyLayouts });
    return kept.length === 0 && pruneEmptyLayouts ? [] : [{ ...element, elements: kept }];
  });
}

export const excludeFieldsFromViewElements = (elements: Elements, names: ReadonlySet<string>): ViewElement[] =>
  filterViewElements(elements, (element) => !names.has(getViewFieldName(element) ?? ''));

export const filterViewElementsByNames = (elements: Elements, names: ReadonlySet<string>): ViewElement[] =>
  filterViewElements(elements, (element) => names.has(getViewFieldName(element) ?? ''));
