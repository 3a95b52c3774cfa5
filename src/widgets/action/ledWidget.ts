import { askedBy } from '@/actions/asker';
import { inNameOfBrand } from '@/actions/brandActions';
import { isObject, type PlainObject } from '@/core/util/objects';
import { BaseWidget } from '../baseWidget';
import type { WidgetServices } from '../services';

/** A widget that runs what its brand has put together. That is the brand's word when the person taps it. */
export abstract class LedWidget<Services extends WidgetServices> extends BaseWidget<Services> {
  /** Nobody has tapped: a link, a page or a notification has led here, and anybody can have written a link. */
  protected isLedTo = false;

  override setNavParam(): void {
    this.isLedTo = true;
  }

  protected override forgetNavParam(): void {
    this.isLedTo = false;
  }

  /** Whoever led here gets no further than by a command of their own, but the texts are still the brand's. */
  protected get ownParam(): PlainObject {
    return this.isLedTo ? this.param : this.definition.param;
  }

  protected inName(actions: readonly PlainObject[]): PlainObject[] {
    const { cardMaster, person } = this.context;
    const placed = actions.map((action) => ({
      ...action,
      context: { ...(isObject(action.context) && action.context), widgetKey: this.key },
    }));
    return this.isLedTo
      ? placed.map((action) => askedBy({ open: 'link' }, action))
      : inNameOfBrand(cardMaster.id, placed, person);
  }
}
