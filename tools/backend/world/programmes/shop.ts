/** What is sold with a card in hand. */
import { currency } from './paid';
import type { ProgrammePart } from './programme';

export const shop: ProgrammePart = (_key, { widgets }) => (widgets.includes('bag') ? { payments: { currency } } : {});
