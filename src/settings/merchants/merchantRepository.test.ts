import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createMerchantRepositoryService, type MerchantRepositoryService } from './merchantRepository';

const bus = new OrvikEventEmitter();
let merchants: MerchantRepositoryService;

beforeEach(async () => {
  await openTestDatabase();
  merchants = createMerchantRepositoryService(bus);
});

const namesOf = (found: ReadonlyArray<{ name?: string | null }>) => found.map(({ name }) => name);

describe('finding', () => {
  beforeEach(async () => {
    await merchants.create({ name: 'Noodle Bar', products: 3, custom: { color: 'red' }, categories: ['Streetfood'] });
    await merchants.create({ name: 'apple tree', affiliate: { network: 'x' }, multibrands: true });
    await merchants.create({
      name: 'Bar None',
      products: 7,
      affiliate: {},
      exclude: { sale: true },
      script: 'Old jazz',
    });
    const { id } = await merchants.create({ name: 'Zebra', affiliate: { network: 'y' }, tags: { keyword: ['jazzy'] } });
    await merchants.delete(id);
  });

  it.each([
    { options: {}, names: ['apple tree', 'Bar None', 'Noodle Bar', 'Zebra'] },
    { options: { name: 'BAR' }, names: ['Bar None', 'Noodle Bar'] },
    { options: { hasAffiliate: false }, names: ['Bar None', 'Noodle Bar'] },
    { options: { hasCustomization: true }, names: ['Noodle Bar'] },
    { options: { hasExclusions: false }, names: ['apple tree', 'Noodle Bar', 'Zebra'] },
    { options: { isMultibrand: true }, names: ['apple tree'] },
    { options: { searchTerm: 'JAZZ' }, names: ['Bar None', 'Zebra'] },
    { options: { searchTerm: 'food' }, names: ['Noodle Bar'] },
    { options: { sortBy: 'products', sortOrder: 'desc', limit: 3 }, names: ['Bar None', 'Noodle Bar', 'apple tree'] },
    { options: { offset: 1, limit: 1 }, names: ['Bar None'] },
    { options: { limit: 0 }, names: [] },
  ])('answers $names for $options', async ({ options, names }) => {
    expect(namesOf(await merchants.findWithOptions(options))).toEqual(names);
  });

  it('knows who takes part in what, without the deleted ones', async () => {
    expect(namesOf(await merchants.findWithAffiliate())).toEqual(['apple tree']);
    expect(namesOf(await merchants.findWithCustomization())).toEqual(['Noodle Bar']);
  });

  it('finds a name in any case, and refuses an empty one', async () => {
    expect(namesOf(await merchants.findByName(' bar '))).toEqual(['Bar None', 'Noodle Bar']);
    await expect(merchants.findByName('  ')).rejects.toMatchObject({ code: 'INVALID_MERCHANT_DATA' });
  });
});

it('gives a new merchant empty lists for null ones', async () => {
  const created = await merchants.create({ categories: null, locale: { languages: null, regions: ['SG'] } });
  expect(created.toJSON()).toMatchObject({
    categories: [],
    locale: { languages: [], regions: ['SG'] },
    promptViews: 0,
  });
});

it.each([
  { data: { name: 'n'.repeat(300) }, message: 'Merchant name cannot exceed 255 characters' },
  { data: { name: ' ' }, message: 'Merchant name cannot be empty' },
  { data: { script: 's'.repeat(10_001) }, message: 'Script cannot exceed 10000 characters' },
])('refuses to create: $message', async ({ data, message }) => {
  await expect(merchants.create(data)).rejects.toMatchObject({ message, code: 'repository_operation_failed' });
});

it('checks and announces changes', async () => {
  const announced = jest.fn();
  const stop = bus.on(Events.MERCHANT_UPDATED, announced);
  const { id } = await merchants.create({ name: 'Bar', script: 'x' });
  const limits = 'Merchant name must be between 1 and 255 characters';
  await expect(merchants.update(id, { name: 'n'.repeat(256) })).rejects.toThrow(limits);
  await expect(merchants.update(id, { name: null })).rejects.toThrow(limits);
  await expect(merchants.update(id, { id: 'other' })).rejects.toThrow('Cannot update immutable field: id');
  const updated = await merchants.update(id, { script: null, categories: null, affiliate: { network: 'x' } });
  expect(updated).toMatchObject({ name: 'Bar', script: null, affiliate: { network: 'x' } });
  expect(announced).toHaveBeenCalledTimes(1);
  stop();
});
