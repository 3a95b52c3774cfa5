import { askedBy, LED_WORD } from '@/actions/asker';
import { inNameOfBrand, isTapWanted } from '@/actions/brandActions';
import { isLessThanProducts } from '@/actions/rights';
import { isObject, type PlainObject } from '@/core/util/objects';
import { BaseWidget } from '../baseWidget';
import type { WidgetServices } from '../services';

/** A widget that runs what its brand has put together. That is the brand's word when the person taps it. */
export abstract class LedWidget<Services extends WidgetServices> extends BaseWidget<Services> {
  /** Nobody has tapped: a link, a page or a notification has led here, and anybody can have written a link. */
  protected isLedTo = false;
  /** They have only said yes, and may be anywhere. */
  private isAway = false;

  override setNavParam(): void {
    this.isLedTo = true;
  }

  protected override forgetNavParam(): void {
    this.isLedTo = false;
    this.isAway = false;
  }

  /** Whoever led here gets no further than by a command of their own, but the texts are still the brand's. */
  protected get ownParam(): PlainObject {
    return this.isLedTo ? this.param : this.definition.param;
  }

  /** Links may do less than the brand's button: whoever was led to it is asked first where that matters. */
  protected async isWanted(actions: readonly PlainObject[]): Promise<boolean> {
    if (!this.isLedTo || !isLessThanProducts(actions, { open: 'link' })) return true;
    this.isAway = await isTapWanted(this.label, this.context.cardMaster, this.emit.bind(this));
    this.isLedTo = !this.isAway;
    return this.isAway;
  }

  protected inName(actions: readonly PlainObject[]): PlainObject[] {
    const { cardMaster, person } = this.context;
    const placed = actions.map((action) => ({
      ...action,
      context: { ...(isObject(action.context) && action.context), widgetKey: this.key },
    }));
    if (this.isLedTo) return placed.map((action) => askedBy({ open: 'link' }, action));
    const led = this.isAway ? placed.map((action) => askedBy(LED_WORD, action)) : placed;
    return inNameOfBrand(cardMaster.id, led, person);
  }
}
