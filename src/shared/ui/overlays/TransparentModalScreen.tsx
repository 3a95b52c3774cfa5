/** The screen of a bottom sheet that lies on a route of its own. */
import {
  type NavigationProp,
  type ParamListBase,
  StackActions,
  useFocusEffect,
  useIsFocused,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { View } from 'react-native';
import { backButton } from '@/platform/backButton';
import { useFocusTrap } from '@/platform/focusTrap';
import { titleOf } from '@/shared/ui/modals/ModalProvider';
import { BottomSheetWrapper } from '@/shared/ui/modals/OrvikBottomSheet';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { attachTransparentModal, getTransparentModalRequest, requestIdOf } from './transparentModal';

export function TransparentModalScreen() {
  const { params } = useRoute();
  const [request] = useState(() => getTransparentModalRequest(requestIdOf(params)));
  const leave = useLeave();
  // Without a sheet this route would be a layer that nobody sees and that takes every touch.
  useEffect(() => {
    if (!request) leave();
  }, [request, leave]);
  return request && <Sheet request={request} onGone={leave} />;
}

/** Removes this route alone, also when another has come up over it meanwhile. */
function useLeave(): () => void {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { key: source } = useRoute();
  return useCallback(() => {
    const { key: target, routes } = navigation.getState();
    const isThere = routes.findIndex(({ key }) => key === source) > 0;
    if (isThere) navigation.dispatch({ ...StackActions.pop(), source, target });
  }, [navigation, source]);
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
