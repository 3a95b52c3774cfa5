/** Each discount of a bag has a colour, which marks whatever it makes cheaper. */
export const BAG_COLORS = {
  SAVINGS_GREEN: '#6FA469',
  SAVINGS_GRAY: '#999999',
  TAG_COLORS: ['#8A8424', '#6442E6', '#822556', '#246A66', '#854D31', '#116195', '#7D3895', '#246B81'],
} as const;
const { SAVINGS_GREEN, SAVINGS_GRAY, TAG_COLORS } = BAG_COLORS;

export const getDiscountColor = (index: number): string => TAG_COLORS[index % TAG_COLORS.length] ?? TAG_COLORS[0];

/** Of the first so many discounts. */
export const getDiscountColors = (count: number): readonly string[] =>
  Array.from({ length: count }, (_, index) => getDiscountColor(index));

/** Of a badge that stands for savings, by what it shows. */
export function getSavingsBadgeColor(mode: string, index = 0): string {
  if (mode === 'tag') return getDiscountColor(index);
  return mode === 'saved' ? SAVINGS_GREEN : SAVINGS_GRAY;
}
