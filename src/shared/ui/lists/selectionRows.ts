/** The rows of a list of choices: each section is a card, perhaps with a title over it. */

/** Where a choice stands in its section, by which its row is drawn. */
export interface SelectionListRowMeta {
  readonly sectionIndex?: number;
  readonly isLastSection?: boolean;
  readonly indexInSection?: number;
  readonly isSectionStart?: boolean;
  readonly isSectionEnd?: boolean;
}

export type SelectionListRow<Item> =
  | { readonly type: 'header'; readonly id: string; readonly title: string }
  | ({ readonly type: 'item'; readonly id: string; readonly data: Item } & SelectionListRowMeta);

interface SelectionSection<Item> {
  readonly key: string;
  readonly title?: string;
  readonly data: readonly Item[];
}

/** Sections without choices are left out. */
export function buildSectionedListData<Item>(sections: ReadonlyArray<SelectionSection<Item>>) {
  const filled = sections.filter(({ data }) => data.length > 0);
  return filled.flatMap(({ key, title, data }, sectionIndex): Array<SelectionListRow<Item>> => {
    const items = data.map((item, indexInSection) => ({
      type: 'item' as const,
      id: `${key}-${indexInSection}`,
      data: item,
      sectionIndex,
      isLastSection: sectionIndex === filled.length - 1,
      indexInSection,
      isSectionStart: indexInSection === 0,
      isSectionEnd: indexInSection === data.length - 1,
    }));
    return title ? [{ type: 'header', id: key, title }, ...items] : items;
  });
}
