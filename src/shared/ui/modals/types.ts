/** What callers ask for when they show a modal or a bottom sheet, and who carries it out. */
import type { BottomSheetProps } from '@gorhom/bottom-sheet';
import type { ComponentType, FunctionComponent, ReactNode } from 'react';
import type { StyleProp, ViewProps, ViewStyle } from 'react-native';
import type { Spoken } from '@/shared/ui/primitives/Speaker';

/** What the surface around a content gives it, over properties of the same name from the caller. */
export interface GivenToContent {
  /** Closes the surface, after telling the caller's own `onClose` among the properties. */
  readonly onClose: () => void;
  /** To contents that draw their own surface. */
  readonly visible: boolean;
  /** Pins something below a sheet's content; null takes it away. */
  readonly setFooter: (footer: ReactNode) => void;
  /** What a sheet's content that reaches the bottom edge keeps free there. */
  readonly safeAreaBottomInset: number;
}

interface Content<Props extends object> {
  readonly component: FunctionComponent<Props>;
  readonly props?: Omit<Props, keyof GivenToContent> & { readonly onClose?: () => void };
}

/** A content whose own properties nobody needs to know any more. */
export interface KeptContent {
  readonly component: FunctionComponent<never>;
  readonly props?: { readonly onClose?: () => void };
}

export type ModalPosition = 'center' | 'bottom' | 'top' | 'full';
export type ModalAnimation = 'fade' | 'slide' | 'none';
export type ModalBackdrop = 'solid' | 'blur' | false;

/** Whom it is for, if not the app. */
export interface Origin extends Spoken {
  /** Others have called for it, though none of them speaks in it. */
  readonly isForOthers?: boolean;
}

export interface ModalOptions extends Origin {
  readonly position?: ModalPosition;
  readonly animationType?: ModalAnimation;
  readonly animationInDuration?: number;
  /** 0 removes the modal at once when it is hidden. */
  readonly animationOutDuration?: number;
  readonly backdropDismiss?: boolean;
  readonly backdrop?: ModalBackdrop;
  /** An opacity in it replaces the usual one of the backdrop. */
  readonly backdropColor?: string;
  readonly blurAmount?: number;
  readonly blurType?: string;
  readonly style?: StyleProp<ViewStyle>;
  /** In the system's own full-screen window, where it has one, instead of the app's layer. */
  readonly coverScreen?: boolean;
  /** Draws the content in the look of this card master's brand. */
  readonly masterId?: string;
  /** The content draws its own surface. */
  readonly renderModal?: boolean;
  readonly disableBack?: boolean;
  /** Further modals never take its place, however many there are. */
  readonly isLasting?: boolean;
  /** Takes the phone's way back in place of hiding the modal, which the content then does itself. */
  readonly onBack?: () => void;
  /** Told once the modal was hidden, in whatever way. */
  readonly onClose?: () => void;
  /** Told once the modal is gone from the screen. */
  readonly onAfterClose?: () => void;
}

type OwnSettings = 'index' | 'children' | 'onClose' | 'onChange' | 'snapPoints' | 'footerComponent';

/** What is not named here goes to the sheet component as it is. */
export interface SheetOptions extends Spoken, Omit<BottomSheetProps, OwnSettings> {
  readonly masterId?: string;
  /** Holds back what would interrupt while the sheet is there. */
  readonly dnd?: boolean;
  readonly hideHandle?: boolean;
  readonly backdropColor?: string;
  readonly backdropOpacity?: number;
  readonly backdropPressBehavior?: 'close' | 'none' | 'collapse' | number;
  readonly contentScroll?: boolean;
  /** In place of the plain or the scrolling container. */
  readonly contentWrapper?: ComponentType<ViewProps>;
  readonly containerProps?: ViewProps;
  /** In points or shares of the height ("50%"); the sheet opens at the first. */
  readonly snapPoints?: readonly SnapPoint[];
  /** Receives the way to replace the snap points later. */
  readonly onSnapPointsReady?: (replace: (snapPoints: readonly SnapPoint[]) => void) => void;
  readonly liftOnKeyboard?: boolean;
  readonly edgeToEdgeTop?: boolean;
  readonly edgeToEdgeBottom?: boolean;
  /** At most one open sheet has this key. */
  readonly dedupeKey?: string;
  /** Keeps the phone's way back from closing it; a function is asked at each press. */
  readonly disableBack?: boolean | (() => boolean);
  /** Told when it is the phone's way back that closes it. */
  readonly onBack?: () => void;
  /** Told once when the sheet has closed, in whatever way. */
  readonly onClose?: () => void;
  /** The sheet rests at another snap point; -1 is closed. */
  readonly onChange?: (index: number) => void;
}

export type SnapPoint = number | string;

export interface ModalConfig<Props extends object> extends ModalOptions, Content<Props> {}
export interface BottomSheetConfig<Props extends object> extends SheetOptions, Content<Props> {}

export interface KeptModal extends ModalOptions, KeptContent {
  readonly id: string;
  readonly position: ModalPosition;
  readonly animationType: ModalAnimation;
  readonly animationOutDuration: number;
  readonly backdropDismiss: boolean;
}
export interface KeptSheet extends SheetOptions, KeptContent {
  readonly id: string;
}

/** The operations of one mounted provider. */
export interface ModalContext {
  readonly modals: readonly KeptModal[];
  readonly bottomSheets: readonly KeptSheet[];
  /** Returns the new modal's id. */
  showModal<Props extends object>(config: ModalConfig<Props>): string;
  hideModal(id: string): void;
  hideAllModals(): void;
  /** Continues when the modal has left the screen. */
  hideModalAndThen(id: string, then: () => void): void;
  /** Returns the new sheet's id. */
  showBottomSheet<Props extends object>(config: BottomSheetConfig<Props>): string;
  hideBottomSheet(id: string): void;
  hideAllBottomSheets(): void;
  /** A hidden sheet stays as it is, but is neither seen nor touched. */
  setBottomSheetHidden(id: string, hidden: boolean): void;
  /** The opacity of a sheet, from 0 to 1. */
  setBottomSheetVisibility(id: string, visibility: number): void;
}
