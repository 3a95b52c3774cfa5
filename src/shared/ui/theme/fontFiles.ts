/** The typefaces that the app brings along. */
import materialIcons from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/MaterialIcons.ttf';
import bold from '../../../../assets/fonts/Dorurorer-Bold.ttf';
import regular from '../../../../assets/fonts/Dorurorer-Regular.ttf';
import tesvo from '../../../../assets/fonts/tesvo.ttf';

export const FONTS = {
  DORURORER_BOLD: bold,
  DORURORER: regular,
  /** The app's own signs. */
  TESVO: tesvo,
  MATERIAL_ICONS: materialIcons,
} as const;
