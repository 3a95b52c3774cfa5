import { OrvikEventEmitter } from '@/core/events/bus';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createPlaceListRepositoryService, type PlaceListRepositoryService } from './placeList';

const NOW = new Date(0);
let lists: PlaceListRepositoryService;

beforeEach(async () => {
  const database = await openTestDatabase();
  lists = createPlaceListRepositoryService(new OrvikEventEmitter());
  const times = { createdAt: NOW, modifiedAt: NOW };
  database.write(() => {
    database.create('PlaceList', { ...times, id: 'sg', regions: ['SG'], ids: ['a', 'b'] });
    database.create('PlaceList', { ...times, id: 'my', regions: ['MY'], ids: ['b', 'c'] });
    database.create('PlaceList', { ...times, id: 'old', regions: ['SG'], ids: ['a'], deletedAt: NOW });
    database.create('CardMaster', { ...times, id: 'master', placeListIds: ['my', 'old'] });
  });
});

it.each([
  { why: 'by region', find: () => lists.findByRegion('SG'), ids: ['sg'] },
  { why: 'by place', find: () => lists.findByPlaceId('b'), ids: ['sg', 'my'] },
  { why: 'by card master', find: () => lists.findByCardMasterId('master'), ids: ['my'] },
  { why: 'of a region', find: () => lists.getFilteredByRegion(['sg', 'my', 'old'], 'SG'), ids: ['sg'] },
  { why: 'of a region without any', find: () => lists.getFilteredByRegion(['sg', 'my'], 'JP'), ids: ['sg', 'my'] },
  { why: 'by an unknown card master', find: () => lists.findByCardMasterId('x'), ids: [] },
])('finds lists $why', async ({ find, ids }) => {
  expect((await find()).map(({ id }) => id)).toEqual(ids);
});

it('names each place of several lists once', async () => {
  expect(lists.listsToPlaceIds(await lists.find())).toEqual(['a', 'b', 'c']);
});
