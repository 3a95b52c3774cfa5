/** "Check in" on a gym's card, through the real services, with whatever is held to the phone. */
import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { getValue } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { getSyncEngine } from '@/remote/sync/models/models';
import { CheckInWidget } from '@/widgets/checkIn/checkInWidget';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { codes } from '../../../tools/backend/world/codes';
import { cardId } from '../../../tools/backend/world/people';
import { startTestApp } from '../testing/testApp';
import { bootstrapParty } from './bootstrap';
import { disposePartyServices } from './disposal';

beforeEach(async () => {
  await globalI18nManager.init();
  const app = await startTestApp();
  await app.signIn('kenji');
  await bootstrapParty();
  for (const model of ['Person', 'CardMaster', 'Card', 'PlaceList', 'Place'] as const)
    await getSyncEngine().sync(model);
  standIns.setPermission('locationWhenInUse', 'granted');
});
afterEach(disposePartyServices);

const { gym, table, plain } = codes();

it.each([
  { tag: 'its own sign', value: gym.value, isThere: true, told: [] },
  { tag: 'a sign that names another brand', value: table.value, isThere: false, told: ['spot.otherCard'] },
  // The sheet at which it was held has said so.
  { tag: 'a tag with a text only', value: 'hello', isThere: false, told: [] },
] as const)('answers once to $tag', async ({ value, isThere, told }) => {
  const services = getPartyServices();
  const card = await services.cardRepository.findById(cardId('kenji', 'strideon'));
  const cardMaster = await services.cardMasterRepository.findById(card?.masterId ?? '');
  const definition = cardMaster?.widgets.find(({ kind }) => kind === 'checkin');
  const param = JSON.parse(JSON.stringify(definition?.param));
  const { widget } = await buildWidget(CheckInWidget, { kind: 'checkin', param }, services, {
    ...{ cardId: card?.id, card, cardMaster },
  });
  const pressed = widget.onPress();
  await until(() => standIns.presentTag(value));
  const readAlerts = () => standIns.shownAlerts.map((alert) => getValue(alert, 'message'));
  await until(() => readAlerts().length >= told.length);
  expect(readAlerts()).toEqual(told.map((key) => translate(key)));
  if (told.length > 0) standIns.pressAlertButton(translate('buttons.ok'));
  await pressed;
  expect(readAlerts()).toEqual([]);
  expect(Boolean(await services.spotSessionManager.getActiveSession(card?.id ?? ''))).toBe(isThere);
});

it('knows a brand’s table by its place alone', async () => {
  const spot = JSON.parse(plain.value);
  const at = async (brand: 'umaroku' | 'strideon') => {
    const options = { cardId: cardId('kenji', brand) };
    const { success, errors } = await getPartyServices().spotSessionManager.checkIn(spot, options);
    return success || errors[0]?.code;
  };
  expect([await at('strideon'), await at('umaroku')]).toEqual(['CARD_NOT_ALLOWED', true]);
});
