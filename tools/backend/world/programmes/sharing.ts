/** How members may bring others to a programme, or give them what they hold. */
import type { WidgetPlan } from '../brands/brand';
import type { ProgrammePart } from './programme';

/** For cards with money on them: whoever gets one gets the money, and pays nothing. */
export const GIVE: WidgetPlan = {
  kind: 'share',
  key: 'transfer',
  label: 'sharing.modes.transfer',
  icon: { style: 'icon', props: { name: 'card_giftcard', type: 'material' } },
};

export const sharing: ProgrammePart = (_key, { widgets }) => {
  if (widgets.includes(GIVE)) return { sharePolicies: [{ mode: 'transfer' }] };
  return widgets.includes('share') ? { sharePolicies: [{ mode: 'invite', max: { generation: 5 } }] } : {};
};
