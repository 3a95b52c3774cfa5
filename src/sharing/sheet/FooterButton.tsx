/** The one button at the foot of a sheet; what scrolls above it keeps `useFooterReserve` free. */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { OrvikButton, type OrvikButtonProps } from '@/shared/ui/buttons/OrvikButton';
import { BOTTOM_SHEET, getBottomSheetFooterStyles } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const SIZE = 'lg';

const useFooter = () => getBottomSheetFooterStyles(useTheme(), useSafeAreaInsets().bottom, SIZE);

export const useFooterReserve = (): number => useFooter().footerReserve;

export function FooterButton(button: Pick<OrvikButtonProps, 'title' | 'loading' | 'onPress'>) {
  const surface = useTheme().colors.background[BOTTOM_SHEET.background];
  return (
    <View style={[useFooter().footerStyle, { backgroundColor: surface }]}>
      <OrvikButton size={SIZE} {...button} />
    </View>
  );
}
