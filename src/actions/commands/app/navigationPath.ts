/**
 * Paths as links of the previous generation of the app hold them: a list whose first member names a
 * card or something else that can be shown, and whose second one names a widget of that card.
 */
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { isObject, type PlainObject } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import { detachEntity } from '@/data/records/base/stringified';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Stored } from '@/platform/database/types';
import type { CommandRun } from '../../command/baseCommand';
import { asWritten, type CommandData, listIn, recordIn, recordsIn, sealed, textIn } from '../../command/data';
import { previewScreenOf } from '../../command/invitation';
import { done, failed, isDeferred } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { CARD_MASTER_DETACH, detachCard, detachCardMaster } from '../../detach';
import { isLessThanProducts } from '../../rights';
import { toCardList, toLibrary } from '../../routes';
import type { CommandResult } from '../../types';
import { AppAction } from '../../vocabulary';

const EMITTER = 'AppActionCommand';
const action = AppAction.NAVTO;
const ENTITIES = ['offer', 'message', 'reward', 'receipt', 'stamp'] as const;

const NO_TARGET =
  'A route with one element must name something that can be shown (card, offer, message, discover, etc.). ' +
  'A screen or a tab is named by a text: route: "ScreenName"';

type Navigate = (source: string, target: PlainObject & { readonly route: string }) => void;

export async function followPath(
  data: CommandData,
  run: CommandRun,
  services: CommandServices,
): Promise<CommandResult> {
  try {
    // What else a path names goes along, and the screen takes of it what it takes from whoever has written it.
    const navigate: Navigate = (source, target) => {
      const asked = { sourceWidgetId: source, sourceWidgetKind: 'action', directNav: true, ...target };
      const request = { ...asked, asker: run.command.context?.asker };
      services.eventEmitter.emit(Events.NAVIGATION_REQUESTED, request, EMITTER);
    };
    return listIn(data, 'route')?.length === 1
      ? await showEntity(recordIn(data, 'route.0'), navigate, services)
      : await openWidget(data, run, navigate, services);
  } catch (cause) {
    const message = `Route navigation failed: ${messageOr(cause)}`;
    return failed('V6_ROUTE_ERROR', message, { action }, { category: 'system' });
  }
}

// --- a widget of a card

/** What the brand's widget does when it is pressed, in the server's own words. */
function findWidgetParam(cardMaster: CardMaster | null | undefined, widgetKey: string): PlainObject {
  const { stringifyObjects, nestedConfigs } = CARD_MASTER_DETACH;
  const plain = detachEntity(cardMaster as Stored<CardMaster> | null, stringifyObjects, nestedConfigs);
  const param = plain?.widgets.find(({ key }) => key === widgetKey)?.param;
  return isObject(param) ? param : {};
}

async function openWidget(
  data: CommandData,
  { command, actions, admit }: CommandRun,
  navigate: Navigate,
  services: CommandServices,
): Promise<CommandResult> {
  const [start, next] = [recordIn(data, 'route.0'), recordIn(data, 'route.1')];
  if (!start) throw new Error('A route to a widget needs two elements');
  const cardId = textIn(start, 'card.id');
  if (!cardId) throw new Error('The first element of a route to a widget needs card.id');
  if (!next) throw new Error('The second element of a route to a widget needs its key');
  const [entry] = Object.entries(asWritten(next));
  if (!entry) throw new Error('The second element of a route to a widget is empty');
  const [widgetKey, navParam] = entry;
  const given = recordIn(next, widgetKey) ?? {};

  const card = await services.cardRepository.findById(cardId);
  const cardMaster = card && (await services.cardMasterService.findById(card.masterId));
  const context = { card: detachCard(card), cardMaster: detachCardMaster(cardMaster) };
  const written = findWidgetParam(cardMaster, widgetKey);
  const { asker } = command.context ?? {};
  // The brand's own words speak of its card, whoever has led the person there. A link may put others beside them, and then
  // nothing is filled in yet.
  const isSent = asker?.page !== undefined || (asker?.open !== undefined && Object.keys(given).length === 0);
  const param = sealed(isSent ? (renderObject(written, context) as PlainObject) : written);
  // Filled, they tell of the card, and whoever could name another address beside them would read that there.
  const added = isSent && !(await admit('brandItself', card)) ? {} : given;
  const answer = (result: CommandResult): CommandResult => ({
    success: result.success,
    data: {
      action,
      cardId,
      widgetKey,
      executed: true,
      result: result.data,
      ...(isDeferred(result) && { deferred: true }),
    },
  });
  // What codes and links may not do opens on the card, where the widget asks whether the person wants it.
  const isLeft = asker?.open !== undefined && isLessThanProducts(renderObject(written, context), asker);
  const chain = isLeft ? [] : recordsIn(param, 'actions');
  if (chain.length > 0) {
    const steps = chain.map((step) => ({
      ...step,
      context: { ...recordIn(step, 'context'), widgetKey },
    }));
    return answer(await actions.executeMultiple(steps, { context }));
  }
  const [object, action] = [textIn(param, 'object'), textIn(param, 'action')];
  if (object && action && !isLeft) {
    return answer(await actions.execute({ object, action, data: { ...recordIn(param, 'data'), ...added } }, context));
  }
  navigate(`${cardId}-${widgetKey}`, {
    route: 'CardDetail',
    params: { cardId, widgetKey, morphOnBack: true, ...given, navParam },
    metadata: { cardId, widgetKey },
  });
  return done({ action, cardId, widgetKey, navigated: true });
}

// --- something on its own

async function showEntity(
  target: CommandData | undefined,
  navigate: Navigate,
  services: CommandServices,
): Promise<CommandResult> {
  const cardId = textIn(target, 'card.id');
  if (cardId) {
    const route = 'CardDetail';
    navigate('app-action-navto-card', {
      route,
      params: { cardId, morphOnBack: true },
      metadata: { cardId },
    });
    return done({ action, cardId, route, navigated: true });
  }
  const kind = ENTITIES.find((name) => textIn(target, `${name}.id`));
  if (kind) {
    const entityId = textIn(target, `${kind}.id`);
    const route = 'CardDetail';
    navigate(`app-action-navto-${kind}`, {
      sourceWidgetKind: kind,
      route,
      params: { entityId, widgetKind: kind },
      metadata: { entityId, entityType: kind },
    });
    return done({ action, entityType: kind, entityId, route, navigated: true });
  }
  const masterId = textIn(target, 'discover.master.id');
  if (!masterId) throw new Error(NO_TARGET);
  const cardMaster = await services.cardMasterService.findById(masterId);
  const screen = cardMaster && previewScreenOf(cardMaster);
  const source = screen ? 'app-action-navto-discover' : 'app-action-navto-discover-fallback';
  navigate(source, { ...(screen ? toLibrary(screen, masterId) : toCardList()), metadata: { masterId } });
  return done({ action, masterId, route: screen ?? 'CardsList', navigated: true });
}
