import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { ShareWidget } from './shareWidget';
import { SharingService } from './sharingService';

it.each([
  { why: 'with nobody', when: undefined, shown: 'share' },
  { why: 'since the widget was built', when: {}, shown: 'sharingHistory' },
  { why: 'and taken back', when: { cancelled: new Date() }, shown: 'share' },
])('opens "$shown" for a card that was shared $why', async ({ when, shown }) => {
  const cardMaster = { id: 'm1', sharePolicies: [{ mode: 'invite' }] };
  const sharingService = new SharingService({
    sharingRepository: { findByOriginId: async () => (when ? [{ when }] : []) },
  } as never);
  const { widget, heard } = await buildWidget(ShareWidget, { kind: 'share' }, { sharingService }, { cardMaster });
  void widget.onPress();
  await until(() => heard(Events.UI_MODAL_SHOW).length > 0);
  expect(heard(Events.UI_MODAL_SHOW)).toMatchObject([{ modalType: shown, cardId: 'c1' }]);
});
