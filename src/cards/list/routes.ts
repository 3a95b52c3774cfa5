import type { NavigationProp } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import type { CardWish } from '@/links/navigationRequest';

/** The screens of the Wallet tab, and what they are opened with. */
export type WalletRoutes = {
  CardsList: undefined;
  CardDetail: CardWish & {
    readonly cardId: string;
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
  };
};

type OtherScreens = {
  /** The tab beside the Wallet where cards are found and added. */
  Library: undefined;
  /** Not in production. */
  DebugDashboard: undefined;
};

export type WalletNavigation = NavigationProp<WalletRoutes & OtherScreens>;
