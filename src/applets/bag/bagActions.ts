/** What a page does with its card's bag. Items that were added before something failed stay. */
import { getField, getText, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Bag, BagItemReference } from '@/shared/bag/bagService';
import type { PageScope } from '../bridge/pageScope';
import { bagNameOf, guestOf, openPageBag, type PageBag, readPageBag } from './pageBag';

interface Work extends PageBag {
  readonly scope: PageScope;
  /** To whom a sale is owed. */
  readonly through: PlainObject;
}

function throughOf({ widgetKey, widgetParam }: PageScope): PlainObject {
  const name = getText(widgetParam, 'attributedTo.name');
  const type = getText(widgetParam, 'attributedTo.type') ?? widgetKey;
  return { type: 'orvik', source: 'orvik', format: widgetKey, ...(name && { attributedTo: { type, name } }) };
}

function begin(params: PlainObject, scope: PageScope): Work {
  if (!scope.context) throw new Error('No context available for the bag');
  const bagName = getText(params, 'bagName') || bagNameOf(scope.widgetParam);
  return { cardId: scope.context.cardId, bagName, scope, through: throughOf(scope) };
}

const itemsOf = (params: PlainObject): PlainObject[] => objectsIn(params.items);

/** The widget's policy rules a bag from the first item on, once and for all. */
async function bagToFill({ cardId, bagName, scope }: Work): Promise<Bag> {
  const { bagService } = scope.services;
  const bag = (await bagService.getBagByName(cardId, bagName)) ?? (await bagService.createBag(cardId, bagName));
  const policy = getField(scope.widgetParam, 'bag.policy', 'object');
  if (!policy || bag.isWidget) return bag;
  return bagService.applyPolicyToBag(cardId, bagName, policy, 'widget', { guest: guestOf(scope.widgetParam) });
}

const isConfigurable = (item: PlainObject): boolean =>
  ['options', 'bundles'].some((name) => getField(item, name, 'list')?.length);

/** The price of a line is that of another quantity. */
const withoutLinePrice = ({ price, ...item }: PlainObject): PlainObject =>
  typeof item.unitPrice === 'number' ? item : { ...item, price };

/** A line for each way in which the person wants it. The page's own id would count up another line. */
async function addItem({ id: _id, ...item }: PlainObject, bag: Bag, work: Work): Promise<void> {
  const { cardId, bagName, through, scope } = work;
  const { bagService, productConfigurator } = scope.services;
  const lines = isConfigurable(item)
    ? (await productConfigurator.configure(item, bag)).map((choice) => ({ ...withoutLinePrice(item), ...choice }))
    : [item];
  for (const line of lines) await bagService.addItem(cardId, bagName, line, { through });
}

const answerBag = async (work: Work) => ({
  success: true,
  bag: await readPageBag(work.scope.services.bagService, work),
});

export async function configItems(params: PlainObject, scope: PageScope): Promise<unknown> {
  const work = begin(params, scope);
  const items = itemsOf(params);
  if (items.length > 0) {
    const bag = await bagToFill(work);
    for (const item of items) {
      const { id, ...changes } = item;
      if (typeof id !== 'string' || !id) await addItem(item, bag, work);
      else await scope.services.bagService.updateItem(work.cardId, work.bagName, id, changes);
    }
  }
  return answerBag(work);
}

export async function addItems(params: PlainObject, scope: PageScope): Promise<unknown> {
  const items = itemsOf(params);
  if (items.length === 0) throw new Error('Items must be a non-empty array');
  const location = getField(params, 'through.location', 'object');
  const plain = begin(params, scope);
  const work = location ? { ...plain, through: { ...plain.through, location } } : plain;
  const bag = await bagToFill(work);
  for (const item of items) await addItem(item, bag, work);
  return answerBag(work);
}

const referenceOf = (item: PlainObject): BagItemReference => ({
  id: getText(item, 'id'),
  sku: getText(item, 'sku'),
  variantId: getText(item, 'variantId'),
});

function changesOf(params: PlainObject): readonly (readonly [BagItemReference, PlainObject])[] {
  if (!isObject(params.updates)) {
    return itemsOf(params).map(({ id, ...changes }) => [referenceOf({ ...changes, id }), changes]);
  }
  return Object.entries(params.updates).flatMap(([name, changes]) =>
    isObject(changes) ? [[{ id: name, sku: name }, changes] as const] : [],
  );
}

/** What the bag doesn't hold is passed over. */
export async function updateItems(params: PlainObject, scope: PageScope): Promise<unknown> {
  const { cardId, bagName } = begin(params, scope);
  const { bagService } = scope.services;
  const bag = await bagService.getBagByName(cardId, bagName);
  for (const [reference, changes] of changesOf(params)) {
    const id = bag?.resolveItemId(reference);
    if (id) await bagService.updateItem(cardId, bagName, id, changes);
  }
  return { success: true };
}

export async function removeItems(params: PlainObject, scope: PageScope): Promise<unknown> {
  const { cardId, bagName } = begin(params, scope);
  const { bagService } = scope.services;
  const bag = await bagService.getBagByName(cardId, bagName);
  const named = getField(params, 'itemIds', 'list')?.filter((id) => typeof id === 'string');
  const references = named ? named.map((id) => ({ id, sku: id })) : itemsOf(params).map(referenceOf);
  const ids = new Set(references.map((reference) => bag?.resolveItemId(reference)));
  for (const id of ids) if (id) await bagService.removeItem(cardId, bagName, id);
  return { success: true };
}

export async function openBag(params: PlainObject, scope: PageScope): Promise<unknown> {
  const { cardId, bagName } = begin(params, scope);
  const { bagService: bags, eventEmitter: bus } = scope.services;
  const guest = guestOf(params, scope.widgetParam);
  await openPageBag({ cardId, bagName, guest }, { bags, bus, sourceId: scope.instanceId });
  return { success: true };
}
