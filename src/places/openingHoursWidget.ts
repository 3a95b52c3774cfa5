/** Lets staff change the hours of the place where they are checked in. What is done with them, the brand has put together. */
import { inNameOfBrand } from '@/actions/brandActions';
import type { ActionRunner } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { isObject } from '@/core/util/objects';
import { renderObject } from '@/core/util/templates';
import type { OpeningHours, Place } from '@/data/records/places/place';
import type { SpotSession } from '@/location/spots/types';
import { scanAnything } from '@/scanning/scanAnything';
import { BaseWidget } from '@/widgets/baseWidget';
import type { WidgetServices } from '@/widgets/services';

interface Services extends WidgetServices {
  actionService: Pick<ActionRunner, 'executeMultiple'>;
  placeRepository: { findById(id: string): Promise<Place | null> };
  spotSessionManager: { getActiveSession(cardId: string): Promise<SpotSession | undefined> };
}

const EMITTER = 'OpeningHoursWidget';

export class OpeningHoursWidget extends BaseWidget<Services> {
  protected async open(): Promise<void> {
    const { cardId, key: widgetKey, label: title, context, services } = this;
    const spot = context.spot ?? context.shift ?? (await this.checkIn());
    if (!spot) return this.onDone();
    const place = await services.placeRepository.findById(spot.placeId);
    const params = {
      cardId,
      widgetKey,
      value: place?.openingHours,
      onSuccess: (hours: OpeningHours) => this.apply(spot.placeId, hours),
    };
    this.navigate({ route: 'OpeningHours', title, params, metadata: { spot } });
  }

  /** Undefined when the person closed the scanner, or the code was none of a place. */
  private async checkIn() {
    const { cardId, context, services } = this;
    const description = translate('actions.checkInFirst.message');
    await scanAnything({ description }, { cardContext: { id: cardId, masterId: context.cardMaster.id } });
    return (await services.spotSessionManager.getActiveSession(cardId))?.spot;
  }

  private async apply(placeId: string, openingHours: OpeningHours): Promise<void> {
    const steps = renderObject(this.definition.param.actions, { placeId, openingHours });
    if (!Array.isArray(steps) || steps.length === 0) return;
    const { cardMaster, person } = this.context;
    const actions = inNameOfBrand(cardMaster.id, steps.filter(isObject), person);
    const { success, uiActions } = await this.services.actionService.executeMultiple(actions, { stopOnError: true });
    showUIActions(uiActions, this.services.eventEmitter, EMITTER);
    // The editor then stays open with all that was entered.
    if (!success) throw new Error('The hours of a place were not taken');
    this.syncPlace();
  }

  /** Whoever shows the place reads it anew. */
  syncPlace(): void {
    this.emit(Events.PLACE_UPDATED, this.asSource());
  }
}
