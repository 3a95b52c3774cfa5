/** Opens an address of the brand in the app that it belongs to. */

import { hasUriScheme } from '@/core/util/url';
import { type Address, readAddress } from '@/platform/address';
import { links } from '@/platform/links';
import { openLink } from '@/shared/openLink';
import { BaseWidget } from '../baseWidget';

export class UriWidget extends BaseWidget {
  /** Nothing while a placeholder is open: the address would lead somewhere else. */
  private get address(): Address | undefined {
    const { uri } = this.param;
    return typeof uri === 'string' && hasUriScheme(uri) && !uri.includes('{{') ? readAddress(uri) : undefined;
  }

  override async qualify(): Promise<boolean> {
    const { address } = this;
    return address !== undefined && (await links.canOpen(address)) && super.qualify();
  }

  protected async open(): Promise<void> {
    if (this.address) await openLink(this.address, { asker: { page: this.context.cardMaster.id } });
    this.onDone();
  }
}
