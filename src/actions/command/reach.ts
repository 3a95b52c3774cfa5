/**
 * Who gets what leaves the phone. What it knows of the person goes to the card's own brand and to the product's calls,
 * whoever has written the command: so nobody has to be asked where else it may go. Any brand can have pages on the
 * product's hosts, which get no more than a stranger's.
 */
import { APP_SCHEME } from '@/core/settings/appAddresses';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { isOfBrand } from '@/data/repositories/brandHosts';
import { type Address, isPrivate } from '@/platform/address';
import { type Asker, isOutsider } from '../asker';
import type { CommandData } from './data';

/** No failure of the command: whoever asks may not go there, whatever the command makes of failures. */
export class OutOfReach extends Error {}

const leadsIntoApp = (to: Address): boolean => to.startsWith(APP_SCHEME);

/** `read` finds the address in the data, as the command will use it. */
export type Reach = <To extends Address | undefined>(
  read: (data: CommandData) => To,
  isProducts?: (to: Address) => boolean,
) => {
  readonly to: To;
  /** As whoever is there may know them. */
  readonly data: CommandData;
  /** Whoever is there learns of the person, and may tell more of them: that isn't for those who have written the command. */
  readonly isTrusted: boolean;
};

interface Sending {
  readonly data: CommandData;
  readonly confided: CommandData;
  readonly asker: Asker | undefined;
  readonly cardMaster: CardMaster | undefined;
}

export const reachFor =
  ({ data, confided, asker, cardMaster }: Sending): Reach =>
  (read, isProducts = leadsIntoApp) => {
    const isTrusted = (to: Address | undefined): boolean =>
      to !== undefined && (isProducts(to) || isOfBrand(to, cardMaster));
    const known = read(confided);
    if (isTrusted(known)) return { to: known, data: confided, isTrusted: true };
    const to = read(data);
    if (isOutsider(asker) && to && isPrivate(to)) {
      throw new OutOfReach('Nobody from outside reaches what stands in the home of the person');
    }
    return { to, data, isTrusted: false };
  };
