import { openWallet, type TestWallet } from '../../testing/wallet';
import { BaseActionCommand } from '../baseCommand';

class ShopCommand extends BaseActionCommand {
  readonly object = 'shop';
  readonly handlers = {};
  protected override readonly verbTable = async () => ({
    verbs: [
      { action: 'buy', description: 'Buy', fields: [], validation: { context: ['card'], data: ['sku'] } as const },
    ],
  });
}

let wallet: TestWallet;
let shop: ShopCommand;
beforeEach(async () => {
  wallet = await openWallet();
  wallet.addMaster('cafe');
  shop = new ShopCommand(() => wallet.services);
});

const check = async (command: Parameters<ShopCommand['validate']>[0]) => {
  const { isValid, errors, warnings, context } = await shop.validate(command);
  return { isValid, codes: [...errors, ...warnings].map(({ code }) => code), cardId: context.card?.id };
};

it.each([
  { where: 'in its place', command: { context: { cardId: 'c1' }, data: { sku: 's' } } },
  { where: 'in its data', command: { data: { sku: 's', cardId: 'c1' } } },
  { where: 'by its program', command: { data: { sku: 's', cardMasterIds: ['cafe'] } } },
])('finds the card that a command names $where, as its run does', async ({ command }) => {
  wallet.addCard('c1', 'cafe');
  expect(await check({ object: 'shop', action: 'buy', ...command })).toEqual({
    isValid: true,
    codes: [],
    cardId: 'c1',
  });
});

it('tells all that speaks against a command at once', async () => {
  wallet.addCard('c1', 'cafe', { hiddenAt: new Date() });
  const data = { cardMasterIds: ['cafe'] };
  expect(await check({ object: 'shop', action: 'buy', data })).toEqual({
    isValid: false,
    codes: ['missing_param', 'CONTEXT_WARNING'],
    cardId: 'c1',
  });
  expect(await check({ data })).toMatchObject({
    isValid: false,
    codes: ['MISSING_REQUIRED_FIELDS', 'CONTEXT_WARNING'],
  });
  wallet.services.cardRepository.findByMasterIds = () => Promise.reject(new Error('No database'));
  expect(await check({ object: 'shop', action: 'buy', data })).toMatchObject({ codes: ['CONTEXT_RESOLUTION_FAILED'] });
});
