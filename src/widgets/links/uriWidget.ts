/** Opens an address of the brand in the app that it belongs to. */
import { encodeAddress, hasUriScheme } from '@/core/util/url';
import { links } from '@/platform/links';
import { openLink } from '@/shared/openLink';
import { BaseWidget } from '../baseWidget';

export class UriWidget extends BaseWidget {
  /** Nothing while a placeholder is open: the address would lead somewhere else. */
  private get address(): string | undefined {
    const { uri } = this.param;
    return typeof uri === 'string' && hasUriScheme(uri) && !uri.includes('{{') ? encodeAddress(uri) : undefined;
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
