import type { BottomTabScreenProps } from '@react-navigation/bottom-tabs';
import type { CompositeScreenProps } from '@react-navigation/native';
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import type { CardFaceData } from '@/cards/CardFront';

/** How a screen was entered from a tile; `source` says where the person tapped. */
interface Entrance {
  readonly source?: string;
  /** The tile's id among the places that cards fly from and back to. */
  readonly morphId?: string;
  /** The card came flying, and flies back. */
  readonly morphOnBack?: boolean;
}

/** The screens of the Library tab, and what they are opened with. */
export type LibraryRoutes = {
  /** "default" is a page of its own with a way back, in place of a tab. */
  CardLibrary: { readonly presentation?: 'default' | 'tab'; readonly searchTerm?: string } | undefined;
  CategoryCards: { readonly categoryKey: string; readonly categoryTitle: string };
  CardAddScreen: Entrance & {
    readonly masterId: string;
    readonly fromScreen?: string;
    /** What flies, drawn until the screen has its own card. */
    readonly ghostCardData?: CardFaceData;
  };
  CardJoinScreen: Entrance & { readonly masterId: string };
  GiftCardScreen: Entrance & { readonly masterId: string };
};

/** The tab beside the Library where cards are kept. */
type Tabs = { Library: undefined; Wallet: undefined };

export type LibraryScreenProps<Name extends keyof LibraryRoutes> = CompositeScreenProps<
  NativeStackScreenProps<LibraryRoutes, Name>,
  BottomTabScreenProps<Tabs, 'Library'>
>;

export type LibraryNavigation = LibraryScreenProps<'CardLibrary'>['navigation'];
