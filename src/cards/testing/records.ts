import type { Row } from '@/data/records/base/rows';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import type { Database, Stored } from '@/platform/database/types';

export const givenMaster = (database: Database, data: Row = {}): Stored<CardMaster> =>
  database.write(() => CardMasterModel.create(database, { id: 'm1', name: 'Rewards', ...data }));

/** A card of the person "p1", of the master "m1" unless the data says otherwise. */
export const givenCard = (database: Database, data: Row = {}): Stored<Card> =>
  database.write(() => CardModel.create(database, { personId: 'p1', masterId: 'm1', ...data }));
