/** Each discount of a bag has a colour, which marks whatever it makes cheaper. */
const TAG_COLORS = ['#8A8424', '#6442E6', '#822556', '#246A66', '#854D31', '#116195', '#7D3895', '#246B81'] as const;

export const getDiscountColor = (index: number): string => TAG_COLORS[index % TAG_COLORS.length] ?? TAG_COLORS[0];
