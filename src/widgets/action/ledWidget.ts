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

  override async onPress(entityId?: string): Promise<void> {
    try {
      await super.onPress(entityId);
    } finally {
      this.isLedTo = false;
    }
  }

  /** Whoever led here gets no further than by a command of their own, but the texts are still the brand's. */
  protected get ownParam(): PlainObject {
    return this.isLedTo ? this.param : this.definition.param;
  }

  protected inName(actions: readonly PlainObject[]): PlainObject[] {
    const place = { widgetKey: this.key, ...(this.isLedTo && { asker: { open: 'link' } }) };
    return actions.map((action) => ({
      ...action,
      context: { ...(isObject(action.context) && action.context), ...place },
    }));
  }
}
