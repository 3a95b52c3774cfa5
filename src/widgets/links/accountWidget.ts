import { BaseWidget } from '../baseWidget';

/** Leads to the person's own account. */
export class AccountWidget extends BaseWidget {
  protected open(): void {
    const { cardId, key: widgetKey, label: title } = this;
    this.navigate({ route: 'Account', title, params: { cardId, widgetKey } });
  }
}
