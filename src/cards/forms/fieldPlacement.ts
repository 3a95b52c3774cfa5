/** Puts the fields of a form where a brand wants them, and gives them the brand's settings. */
import {
  excludeFieldsFromViewElements,
  getViewFieldName,
  isLayoutElement,
  mapViewElements,
  type ViewElement,
} from '@/forms/definition/viewElements';
import type { FieldPatch } from './formTemplates';

type Elements = readonly ViewElement[];

const isMoved = ({ section, order }: FieldPatch): boolean =>
  (section !== undefined && section !== null) || typeof order === 'number';

/** A bare name where the patch says nothing of the field itself. */
function toElement({ name, field, readOnly, profileBind }: FieldPatch): ViewElement {
  if (field === undefined && readOnly === undefined && profileBind === undefined) return name;
  return {
    ...field,
    name,
    ...(readOnly !== undefined && { readOnly }),
    ...(profileBind !== undefined && { profileBind }),
  };
}

function placeInSection(elements: Elements, section: string, patches: readonly FieldPatch[]): Elements {
  const isWanted = (element: ViewElement): boolean =>
    isLayoutElement(element) && element.renderType === 'section' && element.name === section;
  const index = elements.findIndex(isWanted);
  if (index < 0) {
    const title = patches.find(({ sectionTitle }) => sectionTitle)?.sectionTitle;
    const created = { renderType: 'section', name: section, title, elements: [] };
    return placeInSection([...elements, created], section, patches);
  }
  // One after the other to the front: the last of them ends up first.
  const place = (placed: Elements, patch: FieldPatch): Elements =>
    (patch.order ?? 0) < 0 ? [toElement(patch), ...placed] : [...placed, toElement(patch)];
  return elements.map((element, at) =>
    at === index && isLayoutElement(element)
      ? { ...element, elements: patches.reduce(place, element.elements ?? []) }
      : element,
  );
}

export function applyFieldPatches(elements: Elements, patches: readonly FieldPatch[]): Elements {
  const moved = patches.filter(isMoved);
  const changed = new Map(patches.filter((patch) => !isMoved(patch)).map((patch) => [patch.name, toElement(patch)]));
  const remaining = excludeFieldsFromViewElements(elements, new Set(moved.map(({ name }) => name)));
  const inPlace = mapViewElements(remaining, (element) => {
    const change = changed.get(getViewFieldName(element) ?? '');
    return typeof change === 'string' ? element : change;
  });

  const sections = [...new Set(moved.map(({ section }) => section || null))];
  return sections.reduce<Elements>((placed, section) => {
    const group = moved.filter((patch) => (patch.section || null) === section);
    const sorted = group.sort((one, other) => (one.order ?? 0) - (other.order ?? 0));
    return section ? placeInSection(placed, section, sorted) : placed.concat(sorted.map(toElement));
  }, inPlace);
}
