import type { Address, AddressType } from '@/data/records/person/contact';

/** Glyph and place in a list, by the type of an address. */
const TYPES = {
  home: { icon: 'home', priority: 0 },
  work: { icon: 'briefcase', priority: 1 },
  store: { icon: 'storefront', priority: 2 },
  shipping: { icon: 'box', priority: 3 },
  billing: { icon: 'card', priority: 4 },
  others: { icon: 'location-2', priority: 5 },
} as const satisfies Record<AddressType, { icon: string; priority: number }>;

const typesByName = new Map<string, (typeof TYPES)[AddressType]>(Object.entries(TYPES));

const typeOf = (name: string | null | undefined) => typesByName.get(name?.toLowerCase() ?? '');

type Typed = Partial<Pick<Address, 'type' | 'label'>>;

export const getAddressIcon = (address?: Typed | null) => typeOf(address?.type)?.icon ?? TYPES.others.icon;

const priorityOf = ({ type, label }: Typed): number => (typeOf(type) ?? typeOf(label))?.priority ?? 99;

export const sortAddressesByType = <Entry extends Typed>(addresses: readonly Entry[]): Entry[] =>
  [...addresses].sort((one, other) => priorityOf(one) - priorityOf(other));
