import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { ShareWidget } from './shareWidget';

it.each([
  { why: 'with nobody', sharings: [], shown: 'share' },
  { why: 'since the widget was built', sharings: [{ when: {} }], shown: 'sharingHistory' },
  { why: 'and taken back', sharings: [{ when: { cancelled: new Date() } }], shown: 'share' },
])('opens "$shown" for a card that was shared $why', async ({ sharings, shown }) => {
  const cardMaster = { id: 'm1', sharePolicies: [{ mode: 'invite' }] };
  const cardRepository = { findById: async () => ({ id: 'c1', sharings }) };
  const { widget, heard } = await buildWidget(ShareWidget, { kind: 'share' }, { cardRepository }, { cardMaster });
  void widget.onPress();
  await until(() => heard(Events.UI_MODAL_SHOW).length > 0);
  expect(heard(Events.UI_MODAL_SHOW)).toMatchObject([{ modalType: shown, cardId: 'c1' }]);
});
