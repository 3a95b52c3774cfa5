/**
 * One bottom sheet: the theme's look, the app's defaults, and one way out. However it closes, its
 * content hears of it first, then whoever asked for it, then the provider, each once.
 */
import BottomSheet, { type BottomSheetBackdropProps } from '@gorhom/bottom-sheet';
import {
  type FunctionComponent,
  memo,
  type ReactNode,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DND_SHEET, lock, release } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { applyOpacity } from '@/shared/ui/theme/colors';
import {
  BOTTOM_INSET_FALLBACK,
  getBottomSheetStyles,
  SHEET_BACKDROP_COLOR,
  SHEET_BACKDROP_OPACITY,
} from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_ENTRANCE } from '@/shared/ui/theme/motion';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { BottomSheetContentWrapper } from './BottomSheetContentWrapper';
import { CloseButtonScope } from './closeButton';
import {
  FooterContext,
  KeyboardLift,
  KeyboardTarget,
  SheetBackdrop,
  SheetBackground,
  SheetFooter,
  SheetHandle,
  SpokenHandle,
  SpokenSpace,
  useKeyboardLift,
} from './sheetParts';
import type { GivenToContent, KeptSheet } from './types';

const MOVEMENT = { duration: DURATION_STANDARD, easing: EASING_ENTRANCE };

interface BottomSheetWrapperProps {
  readonly config: KeptSheet;
  /** The sheet is gone and may be removed. */
  readonly onClose: (id: string) => void;
  /** Its content has had enough: the sheet begins to close. */
  readonly onLeave?: (id: string) => void;
  readonly closing: boolean;
  readonly hidden: boolean;
  readonly visibility?: number;
}

export const BottomSheetWrapper = memo(function BottomSheetWrapper({
  config,
  onClose,
  onLeave,
  closing,
  hidden,
  visibility = 1,
}: BottomSheetWrapperProps) {
  const {
    id,
    component,
    props,
    masterId,
    speaker,
    dnd = false,
    hideHandle = false,
    backdropColor = SHEET_BACKDROP_COLOR,
    backdropOpacity = SHEET_BACKDROP_OPACITY,
    backdropPressBehavior = 'close',
    contentScroll = config.snapPoints !== undefined,
    contentWrapper,
    containerProps,
    edgeToEdgeTop = false,
    edgeToEdgeBottom = true,
    topInset,
    bottomInset,
    liftOnKeyboard = false,
    snapPoints: firstSnapPoints,
    onSnapPointsReady,
    onClose: tellRequester,
    onChange,
    backgroundStyle,
    handleIndicatorStyle,
    ...settings
  } = config;
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const sheet = useRef<BottomSheet>(null);
  const [snapPoints, setSnapPoints] = useState(firstSnapPoints);
  const [footer, setFooter] = useState<ReactNode>(null);
  /** `target` is the place in the list of snap points that the sheet is at or on its way to. */
  const progress = useRef<{ target?: number; isDismissed: boolean }>({ isDismissed: false });

  const dismiss = useCallback(() => {
    if (progress.current.isDismissed) return;
    progress.current.isDismissed = true;
    requestAnimationFrame(() => onClose(id));
    props?.onClose?.();
    tellRequester?.();
  }, [id, onClose, props, tellRequester]);

  const close = useCallback(() => {
    // A sheet that has not begun to open, or has no place on the screen, would never tell that it has closed.
    if (progress.current.target === undefined || hidden) dismiss();
    // Content whose size changes meanwhile would otherwise bring the sheet back, which nobody could use any more.
    else sheet.current?.forceClose();
  }, [dismiss, hidden]);

  useEffect(() => {
    if (closing) close();
  }, [closing, close]);
  const leave = useCallback(() => {
    onLeave?.(id);
    close();
  }, [id, onLeave, close]);

  useEffect(() => {
    if (!dnd) return;
    store.dispatch(lock(DND_SHEET));
    return () => void store.dispatch(release(DND_SHEET));
  }, [dnd]);

  useLayoutEffect(() => {
    onSnapPointsReady?.((next) => {
      // A sheet keeps its place in the list, which the new one may not have. It must be on its way
      // to the first before the list changes: a place that is in no list counts as closed.
      if ((progress.current.target ?? 0) > 0) sheet.current?.snapToIndex(0);
      setSnapPoints(next);
    });
  }, [onSnapPointsReady]);

  const backdrop = useCallback(
    (place: BottomSheetBackdropProps) => (
      <SheetBackdrop
        {...place}
        pressBehavior={backdropPressBehavior}
        color={applyOpacity(backdropColor, backdropOpacity)}
      />
    ),
    [backdropPressBehavior, backdropColor, backdropOpacity],
  );

  const { top, lift, room } = useKeyboardLift();
  const styles = getBottomSheetStyles(theme, hideHandle);
  const faded = visibility === 1 ? undefined : { opacity: visibility };
  const Content = component as FunctionComponent<Record<string, unknown>>;
  const given: Omit<GivenToContent, 'visible'> = {
    onClose: leave,
    setFooter,
    safeAreaBottomInset: edgeToEdgeBottom ? insets.bottom : 0,
  };

  // A page begins right there.
  const belowSpeaker = contentWrapper ? null : <View style={{ height: theme.spacing.md }} />;
  const drawn = (
    <FooterContext value={footer && masterId ? <BrandTheme masterId={masterId}>{footer}</BrandTheme> : footer}>
      <BottomSheet
        enablePanDownToClose={!hideHandle}
        enableHandlePanningGesture={!hideHandle}
        enableContentPanningGesture={false}
        keyboardBehavior="interactive"
        keyboardBlurBehavior="restore"
        android_keyboardInputMode="adjustPan"
        enableBlurKeyboardOnGesture
        animationConfigs={MOVEMENT}
        {...settings}
        ref={sheet}
        animatedPosition={top}
        snapPoints={snapPoints && [...snapPoints]}
        topInset={edgeToEdgeTop ? topInset : insets.top || theme.spacing.xl}
        bottomInset={edgeToEdgeBottom ? bottomInset : insets.bottom || theme.spacing[BOTTOM_INSET_FALLBACK]}
        accessible={false}
        accessibilityRole={null}
        accessibilityLabel={null}
        backdropComponent={backdrop}
        backgroundComponent={SheetBackground}
        handleComponent={speaker ? (hideHandle ? SpokenSpace : SpokenHandle) : hideHandle ? null : SheetHandle}
        handleIndicatorStyle={[styles.handleIndicatorStyle, handleIndicatorStyle, faded]}
        // It would show around the corners of the line that says who speaks.
        backgroundStyle={[
          styles.backgroundStyle,
          backgroundStyle,
          faded,
          Boolean(speaker) && { marginTop: styles.backgroundStyle.borderTopLeftRadius },
        ]}
        footerComponent={footer ? SheetFooter : undefined}
        onAnimate={(_, target) => {
          progress.current.target = target;
        }}
        // Without motion a sheet is there before it could say where it goes.
        onChange={(index) => {
          progress.current.target = index;
          onChange?.(index);
        }}
        onClose={dismiss}
      >
        <KeyboardTarget
          isFollowed={!liftOnKeyboard}
          style={[faded, liftOnKeyboard && room]}
          isTouchable={visibility > 0}
        >
          <BottomSheetContentWrapper
            masterId={masterId}
            contentScroll={contentScroll}
            isFilled={settings.enableDynamicSizing === false}
            contentWrapper={contentWrapper}
            containerProps={containerProps}
            handleSpace={speaker ? belowSpeaker : hideHandle ? <View style={styles.topSpaceStyle} /> : null}
          >
            <Content {...props} {...given} />
          </BottomSheetContentWrapper>
        </KeyboardTarget>
      </BottomSheet>
    </FooterContext>
  );
  return (
    <CloseButtonScope>{liftOnKeyboard ? <KeyboardLift lift={lift}>{drawn}</KeyboardLift> : drawn}</CloseButtonScope>
  );
});
BottomSheetWrapper.displayName = 'BottomSheetWrapper';
