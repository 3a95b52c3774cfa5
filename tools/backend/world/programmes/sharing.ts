/** How members may bring others to a programme. What is bought as a gift says so on the card itself. */
import type { ProgrammePart } from './programme';

export const sharing: ProgrammePart = (_key, brand) =>
  brand.widgets.includes('share') ? { sharePolicies: [{ mode: 'invite', max: { generation: 5 } }] } : {};
