/** The screen of a bottom sheet that lies on a route of its own. */
import { useFocusEffect, useIsFocused, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { View } from 'react-native';
import { backButton } from '@/platform/backButton';
import { useFocusTrap } from '@/platform/focusTrap';
import { titleOf } from '@/shared/ui/modals/ModalProvider';
import { BottomSheetWrapper } from '@/shared/ui/modals/OrvikBottomSheet';
import { useCloseScreen } from '@/shared/ui/navigation/useCloseScreen';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { attachTransparentModal, getTransparentModalRequest, requestIdOf } from './transparentModal';

export function TransparentModalScreen() {
  const { params } = useRoute();
  const [request] = useState(() => getTransparentModalRequest(requestIdOf(params)));
  const leave = useCloseScreen();
  // Without a sheet this route would be a layer that nobody sees and that takes every touch.
  useEffect(() => {
    if (!request) leave();
  }, [request, leave]);
  return request && <Sheet request={request} onGone={leave} />;
}

interface SheetProps {
  readonly request: NonNullable<ReturnType<typeof getTransparentModalRequest>>;
  readonly onGone: () => void;
}

function Sheet({ request, onGone }: SheetProps) {
  const [isClosing, setClosing] = useState(false);
  const close = useCallback(() => setClosing(true), []);
  useEffect(() => attachTransparentModal(request, close), [request, close]);

  useFocusEffect(
    useCallback(
      () =>
        backButton.watch(() => {
          close();
          return true;
        }),
      [close],
    ),
  );

  const { enablePanDownToClose, edgeToEdgeBottom = false } = request;
  return (
    <View
      ref={useFocusTrap(useIsFocused())}
      role="dialog"
      aria-modal
      aria-label={titleOf(request)}
      style={FIXED_POSITION}
    >
      <BottomSheetWrapper
        config={{
          ...request,
          edgeToEdgeBottom,
          backdropPressBehavior: enablePanDownToClose === false ? 'none' : 'close',
        }}
        closing={isClosing}
        hidden={false}
        onClose={onGone}
      />
    </View>
  );
}
