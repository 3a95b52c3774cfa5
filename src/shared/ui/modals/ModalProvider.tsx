/**
 * Draws everything that was asked for over its children, in the order in which it opened, and
 * answers the way back for whatever lies on top.
 */
import {
  type FunctionComponent,
  memo,
  type ReactNode,
  useCallback,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { getText } from '@/core/util/objects';
import { spokenBy } from '@/core/util/text';
import { drawAlertsBy } from '@/platform/alert';
import { backButton } from '@/platform/backButton';
import { useFocusTrap } from '@/platform/focusTrap';
import { showAlertDialog } from '@/shared/ui/dialogs/alertDialog';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { SpeakerContext } from '@/shared/ui/primitives/Speaker';
import { InSightContext } from '@/shared/ui/primitives/tapGuard';
import { unreachable } from '@/shared/ui/primitives/unreachable';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { BrandTheme } from '@/shared/ui/theme/ThemeProvider';
import { ModalManager } from './ModalManager';
import { hasOwnWindow, type ModalEntry, ModalStack, type StackEntry } from './modalStack';
import { BottomSheetWrapper } from './OrvikBottomSheet';
import { OrvikModal } from './OrvikModal';
import type { KeptContent } from './types';
import { ModalStackContext, RenameContext } from './useModal';

const SURFACE_Z_INDEX = 100;

interface ModalProviderProps {
  readonly children?: ReactNode;
  /** The oldest modal goes when there would be more; sheets do not count. */
  readonly maxModals?: number;
}

/** The loading overlay and others' toasts, on which people may be tapping. At the top they cover no button. */
const areCovered = (): boolean =>
  OverlayManager.getItems().some(
    (item) => item.kind === 'loading' || (item.kind === 'toast' && item.placement !== 'top' && item.props.speaker),
  );

const isOpen = (entry: StackEntry): boolean =>
  entry.type === 'modal' ? entry.visible : !entry.closing && !entry.hidden;

export function ModalProvider({ children, maxModals = 3 }: ModalProviderProps) {
  const [stack] = useState(() => new ModalStack(maxModals));
  const entries = useSyncExternalStore(stack.subscribe, stack.getEntries, stack.getEntries);

  useEffect(() => drawAlertsBy(showAlertDialog), []);
  useEffect(() => {
    const getContext = () => stack;
    ModalManager.pushContext(getContext);
    return () => {
      ModalManager.popContext(getContext);
      stack.dispose();
    };
  }, [stack]);

  // Again after every change, so that this listener is newer than those of the screens beneath.
  useEffect(() => (entries.length > 0 ? backButton.watch(stack.goBack) : undefined), [entries, stack]);

  const top = entries.filter(isOpen).at(-1);
  const modals = entries.filter((entry) => entry.type === 'modal');
  const backdropOwner = modals.filter(({ visible }) => visible).at(-1) ?? modals.at(-1);

  return (
    <ModalStackContext value={stack}>
      <View style={styles.children} {...unreachable(top !== undefined)}>
        {children}
      </View>
      {entries.map((entry, index) => (
        <Layer
          key={entry.config.id}
          index={index}
          isTop={entry === top}
          isHidden={entry.type === 'sheet' && entry.hidden}
          hasOwnWindow={entry.type === 'modal' && hasOwnWindow(entry.config)}
          title={titleOf(entry.config)}
          speaker={entry.config.speaker}
        >
          {entry.type === 'modal' ? (
            <ModalLayer
              entry={entry}
              stack={stack}
              zIndex={SURFACE_Z_INDEX + index}
              ownsBackdrop={entry === backdropOwner}
            />
          ) : (
            <BottomSheetWrapper
              config={entry.config}
              closing={entry.closing}
              hidden={entry.hidden}
              visibility={entry.visibility}
              onClose={stack.finishSheet}
              onLeave={stack.hideBottomSheet}
            />
          )}
        </Layer>
      ))}
    </ModalStackContext>
  );
}
ModalProvider.displayName = 'ModalProvider';

/** Screen readers call the whole layer by its content's title, or by a name that is not shown. */
export const titleOf = ({ props }: KeptContent): string | undefined =>
  getText(props, 'title') || getText(props, 'aria-label');

interface LayerProps {
  readonly index: number;
  /** What lies under the top layer is out of reach for keyboards and screen readers. */
  readonly isTop: boolean;
  readonly isHidden: boolean;
  /** The system's window keeps the focus itself. */
  readonly hasOwnWindow?: boolean;
  readonly title?: string;
  readonly speaker?: string;
  readonly children: ReactNode;
}

function Layer({ index, isTop, isHidden, hasOwnWindow, title, speaker, children }: LayerProps) {
  const isCovered = useSyncExternalStore(OverlayManager.subscribe, areCovered, areCovered);
  const [newTitle, setNewTitle] = useState<string>();
  const nameFor = useCallback((heading: string) => spokenBy(speaker, heading), [speaker]);
  return (
    <View
      ref={useFocusTrap(isTop && !hasOwnWindow, nameFor)}
      role="dialog"
      aria-modal={isTop}
      {...unreachable(!isTop)}
      aria-label={spokenBy(speaker, newTitle ?? title)}
      pointerEvents="box-none"
      style={[FIXED_POSITION, { zIndex: index + 1 }, isHidden && styles.hidden]}
    >
      <RenameContext.Provider value={setNewTitle}>
        <SpeakerContext value={speaker}>
          <InSightContext value={isTop && !isCovered}>{children}</InSightContext>
        </SpeakerContext>
      </RenameContext.Provider>
    </View>
  );
}

interface ModalLayerProps {
  readonly entry: ModalEntry;
  readonly stack: ModalStack;
  readonly zIndex: number;
  readonly ownsBackdrop: boolean;
}

const ModalLayer = memo(function ModalLayer({ entry, stack, zIndex, ownsBackdrop }: ModalLayerProps) {
  const { config, visible } = entry;
  const { id, component, props, masterId, renderModal, backdrop, ...surface } = config;
  const Content = component as FunctionComponent<Record<string, unknown>>;

  const actions = useMemo(
    () => ({
      close() {
        props?.onClose?.();
        stack.hideModal(id);
      },
      finish: () => stack.finishModal(id),
    }),
    [id, props, stack],
  );
  // Only a content that draws its own surface hears of its exit, and is drawn again for it.
  const isLeaving = renderModal && !visible;
  const content = useMemo(() => {
    const drawn = <Content {...props} {...(renderModal && { visible: !isLeaving })} onClose={actions.close} />;
    return masterId ? <BrandTheme masterId={masterId}>{drawn}</BrandTheme> : drawn;
  }, [Content, props, renderModal, isLeaving, actions, masterId]);
  if (renderModal) return content;

  return (
    <OrvikModal
      {...surface}
      visible={visible}
      onClose={actions.close}
      onModalHide={actions.finish}
      backdrop={ownsBackdrop ? backdrop : false}
      zIndex={zIndex}
      label={spokenBy(config.speaker, titleOf(config))}
    >
      {content}
    </OrvikModal>
  );
});

const styles = StyleSheet.create({
  children: { flex: 1 },
  hidden: { display: 'none' },
});
