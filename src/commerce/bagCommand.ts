/** "bag": fills, changes, empties and opens the bags of a card. */
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { CommandError } from '@/actions/command/commandError';
import { brandNameOf, type Question } from '@/actions/command/consent';
import {
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  memberIn,
  recordIn,
  sealed,
  textIn,
} from '@/actions/command/data';
import { done, failed } from '@/actions/command/results';
import { askIfThere } from '@/actions/command/spot';
import { type Verb, verbOn } from '@/actions/command/verb';
import { checkInAtSpot } from '@/actions/commands/location/spotCheckIn';
import type { CommandResult } from '@/actions/types';
import { ActionObject, BagAction } from '@/actions/vocabulary';
import { messageOr } from '@/core/errors/caught';
import { ACTION } from '@/core/errors/codes';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { requireCurrency } from '@/core/money/money';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import { type Bag, DEFAULT_BAG } from '@/shared/bag/bagService';
import { expandItemsByConfigurations } from './actions/configurations';
import { fillBag, openBag, updateLine } from './actions/filling';
import {
  invalid,
  referenceOf,
  resolveRemoveRefs,
  resolveUpdateItems,
  toBagItem,
  validateItemsArray,
} from './actions/incomingItems';
import { checkInWhereFilled, isWhereCheckedIn } from './actions/places';
import type { BagCommandServices } from './actions/services';

const missing = (message: string): CommandError => new CommandError(ACTION.ACTION_CONTEXT_REQUIRED, message);

/** What an action calls a bag. */
const namedBagOf = (data: CommandData): string | undefined => textIn(data, 'bag') || textIn(data, 'name');
const bagNameOf = (data: CommandData): string => namedBagOf(data) ?? DEFAULT_BAG;
const throughOf = (data: CommandData): CommandData | undefined => recordIn(data, 'through');

const toldBag = (bag: Bag | null): CommandResult => done({ bag: bag?.toJSON() ?? null });

/** A card that the action names and the person lacks doesn't keep it from filling a bag where it stands. */
const cardHere = (_data: CommandData, { context }: CommandRun): Card | undefined => context.card;

type FoundCard = Promise<Card | null | undefined> | Card | undefined;
type CardHandler = (data: CommandData, card: Card, run: CommandRun) => Promise<CommandResult>;

export class BagActionCommand extends BaseActionCommand<BagCommandServices> {
  readonly object = ActionObject.BAG;
  protected override readonly verbTable = () => import('./bagVerbs');

  /** A bag with its prices and discounts, for whoever wants to know what it would cost. */
  private readonly build: CardHandler = async (data, card) => {
    const [fulfillment, id = card.id] = [memberIn(data, 'fulfillment'), memberIn(data, 'id')];
    const hasItems = memberIn(data, 'items') !== undefined;
    const items = hasItems ? validateItemsArray(data) : [];
    if (hasItems && items.length === 0) throw invalid('Items array cannot be empty');
    const isRuled = Boolean(memberIn(data, 'policy') ?? memberIn(data, 'offers'));
    const policy = { ...recordIn(data, 'policy'), offers: listIn(data, 'offers') ?? [] };
    const content = { items: items.map(toBagItem), ...(isRuled && { policy }) };
    const bag = await this.services.bagService.buildTransientBag(card.id, content);
    const currency = requireCurrency(textIn(data, 'currency') || bag.currency.code, 'BagActionCommand.executeBuild');
    const fromHere = { type: 'orvik', source: 'orvik', medium: 'shop', campaign: 'shop' };
    const through = throughOf(data) ?? { ...fromHere, touchedAt: new Date().toISOString() };
    const { id: cardId, masterId } = card;
    return done({ bag: bag.toJSON(), id, masterId, cardId, fulfillment, currency, options: { cardId, through } });
  };

  /** What fills an empty bag shows it, too, and people see what a code or a link has put there. */
  private readonly addItems: CardHandler = async (data, { id: cardId }, run) => {
    const bagName = bagNameOf(data);
    const items = expandItemsByConfigurations(validateItemsArray(data));
    const through = throughOf(data);
    // By a link nobody can tell where the person is.
    const isThere = (await run.admit('scanned')) || (await run.admit('brandHere'));
    if (isThere) void checkInWhereFilled(cardId, through, this.services);

    const { bagService } = this.services;
    const before = await openBag(bagService, cardId, bagName);
    if (before.addon) await bagService.setAddon(cardId, bagName, null);
    const toast = flagIn(data, 'options.toast') ?? true;
    const saidBy = run.command.context?.asker?.open;
    const bag = await fillBag(bagService, before, cardId, items, { toast, saidBy });
    if (before.items.length === 0 || saidBy) {
      const params = { cardId, bagName, items, through, initialBag: bag.toJSON(), guest: flagIn(data, 'guest') };
      this.showBag('bag-add-first-item', params);
    }
    return done({ success: true, cardId, bagName, itemsAdded: items.length });
  };

  private readonly updateItems: CardHandler = async (data, { id: cardId }) => {
    const bagName = bagNameOf(data);
    const updates = resolveUpdateItems(data);
    void checkInWhereFilled(cardId, throughOf(data), this.services);
    const bag = await this.requireBag(cardId, bagName);
    let itemsUpdated = 0;
    for (const update of updates) {
      const itemId = bag.resolveItemId(referenceOf(update));
      if (!itemId) continue;
      await updateLine(this.services.bagService, cardId, bagName, itemId, update);
      itemsUpdated += 1;
    }
    return done({ success: true, cardId, bagName, itemsUpdated });
  };

  private readonly removeItems: CardHandler = async (data, { id: cardId }) => {
    const bagName = bagNameOf(data);
    const references = resolveRemoveRefs(data);
    const bag = await this.requireBag(cardId, bagName);
    const found = references.map((reference) => bag.resolveItemId(reference)).filter((id) => typeof id === 'string');
    const itemIds = new Set(found);
    for (const itemId of itemIds) await this.services.bagService.removeItem(cardId, bagName, itemId);
    return done({ success: true, cardId, bagName, itemsRemoved: itemIds.size });
  };

  /** For the bag that the person has just now; a refused check-in leaves it as it is. */
  private readonly checkIn: CardHandler = async (data, card, run) => {
    const bag = await this.services.bagService.getCurrentBag(card.id);
    const unchanged = { bag: bag?.toJSON(), fulfillment: bag?.fulfillment?.type };
    const cardMasterIds = memberIn(data, 'cardMasterIds');
    const spot = recordIn(data, 'spot');
    if (!textIn(spot, 'placeId')) return done(unchanged);
    const fulfillments = listIn(data, 'fulfillments') ?? listIn(data, 'type') ?? [memberIn(data, 'type') || 'store'];
    // Whoever wants it was let in above, and is told of the bag alone.
    const given = sealed({ spot, cardMasterIds, fulfillments });
    const { success, value } = await checkInAtSpot(given, run, card, this.services);
    return done(success ? { ...unchanged, cardId: card.id, placeId: getText(value, 'placeId') } : unchanged);
  };

  private readonly findCard = async (data: CommandData, run: CommandRun): Promise<Card | null | undefined> => {
    const merchantId = textIn(data, 'merchantId');
    const { cardRepository } = this.services;
    return cardHere(data, run) ?? (merchantId ? cardRepository.findEffectiveCardByMerchantId(merchantId) : undefined);
  };

  private readonly getBag: CardHandler = async (data, { id: cardId }) => {
    const name = namedBagOf(data) || textIn(data, 'widget');
    const { bagService } = this.services;
    return toldBag(await (name ? bagService.getBagByName(cardId, name) : bagService.getCurrentBag(cardId)));
  };

  /** The card needs no such bag yet. */
  private readonly useBag: CardHandler = async (data, { id: cardId }) => {
    if (!this.services.personService.getPerson()) throw missing('Person context is required');
    const { bagService } = this.services;
    const name = namedBagOf(data) || DEFAULT_BAG;
    const known = (await bagService.getBagByName(cardId, name))?.toJSON();
    await bagService.switchCurrentBag(cardId, name);
    return done(known ? { name, items: known.items, totalPrice: known.totalPrice } : { name });
  };

  private readonly open: CardHandler = async (data, { id: cardId }) => {
    const { bagService } = this.services;
    const name = namedBagOf(data);
    if (name) await bagService.switchCurrentBag(cardId, name);
    const bag = await (name ? bagService.getBagByName(cardId, name) : bagService.getCurrentBag(cardId));
    const initialBag = bag?.toJSON();
    const bagName = bag?.name ?? name;
    const params = {
      cardId,
      widgetKey: 'bag-action',
      bagName,
      guest: flagIn(data, 'guest'),
      paymentMethods: listIn(data, 'paymentMethods'),
      addMoreOpensWidget: true,
      initialBag,
    };
    this.showBag('bag-action-open', params, { hostingLevel: 'card', bag: initialBag });
    return toldBag(bag);
  };

  private readonly loadFrom: CardHandler = async (data, { id: cardId, masterId }) => {
    const bagName = bagNameOf(data);
    const { through: _through, fulfillment: _fulfillment, ...request } = asWritten(data);
    const fulfillment = recordIn(data, 'fulfillment');
    const through = throughOf(data);
    if (fulfillment && !(await isWhereCheckedIn(cardId, fulfillment, this.services))) {
      this.publish(Events.UI_HAPTIC_FEEDBACK, { type: 'notificationError', reason: 'fulfillment_mismatch' });
      throw invalid('Fulfillment type or location does not match current spot');
    }
    const { remoteService, cardMasterService, bagService } = this.services;
    const tenant = (await cardMasterService.findById(masterId))?.tenant?.code ?? undefined;
    const reply = await remoteService.call('Bags', 'from', { ...request, cardId }, { card: { id: cardId }, tenant });
    if (!Array.isArray(reply)) throw invalid('API response must be an array of items');

    const items = expandItemsByConfigurations(validateItemsArray(sealed({ items: reply })));
    const before = await openBag(bagService, cardId, bagName);
    const bag = await fillBag(bagService, before, cardId, items, { through: asWritten(through) });
    this.publish(Events.BAG_ITEMS_LOADED, { id: bag.id, cardId, bagName, itemCount: items.length, through });
    this.showBag('bag-action-from', { cardId, bagName, guest: flagIn(data, 'guest'), addMoreOpensWidget: true });
    return done({ success: true, cardId, bagName, itemsLoaded: items.length });
  };

  private readonly clear: CardHandler = async (data, { id: cardId }) => {
    const bagName = bagNameOf(data);
    const { bagService } = this.services;
    const bag = await bagService.getBagByName(cardId, bagName);
    return toldBag(bag && (await bagService.clearBag(cardId, bagName)));
  };

  readonly handlers = {
    [BagAction.BUILD]: this.onCard(this.build),
    [BagAction.ADDITEMS]: this.onCard(this.addItems),
    [BagAction.UPDATEITEMS]: this.onCard(this.updateItems),
    [BagAction.REMOVEITEMS]: this.onCard(this.removeItems),
    [BagAction.CHECKIN]: this.onCard(this.checkIn, cardHere, (data, card) => askIfThere(data, card, this.services)),
    [BagAction.GET]: this.onCard(this.getBag, this.findCard),
    [BagAction.USE]: this.onCard(this.useBag),
    [BagAction.OPEN]: this.onCard(this.open),
    [BagAction.FROM]: this.onCard(this.loadFrom, cardHere, (_data, card) => this.askToLoad(card)),
    [BagAction.CLEAR]: this.onCard(this.clear),
  };

  protected override refuse(action: string): CommandResult {
    return failed(ACTION.ACTION_INVALID_ACTION, `Unsupported bag action: ${action}`, { action });
  }

  protected override fail(action: string, cause: unknown): CommandResult {
    if (cause instanceof CommandError) throw cause;
    return failed(ACTION.ACTION_EXECUTION_FAILED, `Bag action execution failed: ${messageOr(cause)}`, { action });
  }

  private onCard(
    work: CardHandler,
    find: (data: CommandData, run: CommandRun) => FoundCard = cardHere,
    ask?: (data: CommandData, card: Card) => Promise<Question>,
  ): Verb {
    const required = (card: Card | null | undefined): Card => {
      if (!card) throw missing('Card context is required');
      return card;
    };
    return verbOn(
      find,
      (data, run, card) => work(data, required(card), run),
      ask && ((data, _run, card) => ask(data, required(card))),
    );
  }

  private async askToLoad({ masterId }: Card): Promise<Question> {
    const brand = brandNameOf((await this.services.cardMasterService.findById(masterId)) ?? undefined);
    return {
      title: translate('actions.questions.order.title'),
      message: translate('actions.questions.order.message', { brand }),
    };
  }

  private async requireBag(cardId: string, bagName: string): Promise<Bag> {
    const bag = await this.services.bagService.getBagByName(cardId, bagName);
    if (!bag) throw missing('Bag not found');
    return bag;
  }

  private showBag(sourceWidgetId: string, params: PlainObject, metadata?: PlainObject): void {
    const title = translate('bag.title');
    const source = { sourceWidgetId, sourceWidgetKind: 'action' };
    this.publish(Events.NAVIGATION_REQUESTED, { ...source, route: 'BagScreen', title, params, metadata });
  }
}
