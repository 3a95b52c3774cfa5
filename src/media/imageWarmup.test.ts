import { openWallet, PERSON_ID } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { CardModel } from '@/data/records/cards/card';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { MessageModel } from '@/data/records/message';
import { OfferModel } from '@/data/records/offers/offer';
import { standIns } from '@/platform/standIns';
import { startImageWarmup } from './imageWarmup';

it('loads each picture once, as its record arrives, until the person signs out', async () => {
  const { bus, database } = await openWallet();
  const offer = (id: string, url: string, visible = true) => ({
    id,
    cardId: 'c1',
    masterId: 'cm1',
    personId: PERSON_ID,
    visible,
    state: 'active',
    images: [{ url }],
  });
  const message = { cardId: 'c1', masterId: 'cm1', personId: PERSON_ID, templateId: 't1', kind: 'message' };
  database.write(() => {
    OfferModel.create(database, offer('o1', 'https://x/1.jpg'));
    OfferModel.create(database, offer('o2', 'https://x/2.jpg'));
    OfferModel.create(database, offer('o3', 'https://x/3.jpg', false));
    MessageModel.create(database, { ...message, id: 'm1', preview: 'https://x/clip.mp4' });
    MessageModel.create(database, { ...message, id: 'm2', preview: 'https://x/4.jpg' });
  });
  const loaded = () => standIns.prefetchedImages.filter((url) => url.startsWith('https://x/'));
  const end = startImageWarmup({ eventEmitter: bus });
  bus.emit(Events.OFFER_UPDATED, { offerId: 'o2' });
  bus.emit(Events.OFFER_UPDATED, { offerId: 'o2' });
  await until(() => loaded().length > 0);
  expect(loaded()).toEqual(['https://x/2.jpg']);
  bus.emit(Events.SYNC_MODEL_COMPLETED, { models: ['Message', 'Offer'], success: false, duration: 1 });
  expect(loaded()).toHaveLength(1);
  bus.emit(Events.SYNC_MODEL_COMPLETED, { models: ['Message', 'Offer'], success: true, duration: 1 });
  await until(() => loaded().length > 2);
  expect([...loaded()].sort()).toEqual(['https://x/1.jpg', 'https://x/2.jpg', 'https://x/4.jpg']);
  end();
  database.write(() => OfferModel.create(database, offer('o4', 'https://x/5.jpg')));
  bus.emit(Events.OFFER_CREATED, { offerId: 'o4' });
  await new Promise((resolve) => setImmediate(resolve));
  expect(loaded()).toHaveLength(3);
});

it('loads what a card looks like that has just been sent, before the wallet shows it', async () => {
  const { bus, database } = await openWallet();
  database.write(() => {
    CardMasterModel.create(database, { id: 'new', name: 'New', images: [{ front: 'https://x/face.jpg' }] });
    const when = { issued: new Date() };
    CardModel.create(database, { id: 'sent', masterId: 'new', personId: PERSON_ID, state: 'active', when });
  });
  const end = startImageWarmup({ eventEmitter: bus });
  bus.emit(Events.CARD_CREATED, { cardId: 'sent', masterId: 'new', personId: PERSON_ID });
  await until(() => standIns.prefetchedImages.includes('https://x/face.jpg'));
  end();
});
