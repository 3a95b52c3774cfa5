/** What is sold with a card in hand. */
import { SHOP_RULES } from '../products';
import { currency } from './paid';
import type { ProgrammePart } from './programme';

const hasShop = (key: string): key is keyof typeof SHOP_RULES => Object.hasOwn(SHOP_RULES, key);

export const shop: ProgrammePart = (key) => (hasShop(key) ? { payments: { currency }, ...SHOP_RULES[key] } : {});
