import type { NavigationProp } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { BalanceStyle, CardFaceImage } from '@/cards/face/types';
import type { CardWish } from '@/links/navigationRequest';

/** What whoever opens a card knows of it: its face until the record is there, which a link or a push may name first. */
export interface CardHints {
  readonly masterId?: string;
  readonly brandName?: string;
  readonly cardName?: string;
  readonly source?: CardFaceImage['source'];
  readonly preview?: CardFaceImage['preview'];
  readonly irregularShape?: boolean;
  readonly transparency?: boolean;
  readonly imageNaturalSize?: { readonly width: number; readonly height: number };
  /** Drawn with its currency only. */
  readonly balance?: number;
  readonly balanceCurrency?: string;
  readonly balanceStyle?: BalanceStyle;
}

/** The screens of the Wallet tab, and what they are opened with. */
export type WalletRoutes = {
  CardsList: undefined;
  CardDetail: CardWish &
    CardHints & {
      readonly cardId: string;
      /** Whoever leads through the app has put it right over the list. */
      readonly directNav?: boolean;
      /** The card flies back into its row. */
      readonly morphOnBack?: boolean;
      readonly options?: Pick<NativeStackNavigationOptions, 'animation' | 'animationDuration' | 'gestureEnabled'>;
    };
  CardEdit: {
    readonly cardId: string;
    /** The brand's picture that the card showed when it was opened. */
    readonly initialImageIndex?: number;
    /** Opened over the card itself, which stays where it is. */
    readonly morphOnBack?: boolean;
    readonly animation?: NativeStackNavigationOptions['animation'];
    readonly gestureEnabled?: boolean;
  };
};

type OtherScreens = {
  /** The tab beside the Wallet where cards are found and added. */
  Library: undefined;
  /** Not in production. */
  DebugDashboard: undefined;
};

export type WalletNavigation = NavigationProp<WalletRoutes & OtherScreens>;
