/** The two looks of a stack's own header: of a page, and of a page that comes up as a modal. */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { StyleSheet } from 'react-native';
import { translate } from '@/core/i18n/translate';
import { fonts } from '@/platform/fonts';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FONT_FAMILY, type Theme } from '@/shared/ui/theme/theme';

interface HeaderSettings {
  /** Already translated. */
  readonly title?: string;
  readonly largeTitle?: boolean;
  /** The content shows faintly through the header. */
  readonly fogGradient?: boolean;
  readonly textColor?: string;
}

interface CardHeaderSettings extends HeaderSettings {
  readonly backgroundColor?: string;
}

export interface ModalHeaderSettings extends HeaderSettings {
  readonly backButtonPosition?: 'left' | 'right' | 'none';
  readonly backButtonIcon?: 'close' | 'back';
}

const FOG_OPACITY = 0.85;
const FOG_HEX = Math.round(FOG_OPACITY * 255).toString(16);
const HIT_SLOP = { top: 10, left: 10, bottom: 10, right: 10 };

/** Names of colours stay as they are: "transparent" has nothing to see through. */
export function toFogColor(color: string): string {
  const channels = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/.exec(color);
  if (channels) return `rgba(${channels.slice(1).join(', ')}, ${FOG_OPACITY})`;
  return color.startsWith('#') ? color + FOG_HEX : color;
}

export function createNavigationOptions(theme: Theme) {
  const { colors, fontFamily, fontSize } = theme;
  const surface = colors.background.primary;

  const header = ({ title, largeTitle, fogGradient = false }: HeaderSettings, plainSurface = surface) =>
    ({
      headerShown: true,
      title,
      headerBackVisible: false,
      headerTransparent: fogGradient,
      headerShadowVisible: false,
      headerStyle: { backgroundColor: fogGradient ? toFogColor(surface) : plainSurface },
      titleSize: largeTitle ? fontSize.heading2 : fontSize.body1,
    }) as const;

  return {
    cardScreenOptions(settings: CardHeaderSettings): NativeStackNavigationOptions {
      const { titleSize, ...options } = header(settings, settings.backgroundColor ?? surface);
      return {
        ...options,
        presentation: 'card',
        animation: 'slide_from_right',
        headerTitleStyle: {
          fontFamily: fonts.styleName(fontFamily === FONT_FAMILY ? FONT_FAMILY : 'System'),
          color: settings.textColor ?? colors.text.emphasis,
          fontSize: titleSize,
          fontWeight: '600',
        },
      };
    },

    modalScreenOptions(settings: ModalHeaderSettings): NativeStackNavigationOptions {
      const { textColor, fogGradient, backButtonPosition = 'left', backButtonIcon = 'close' } = settings;
      const { titleSize, ...options } = header(settings);
      const button = () => <HeaderButton icon={backButtonIcon} />;
      return {
        ...options,
        presentation: 'modal',
        animation: 'slide_from_bottom',
        headerTitleAlign: settings.largeTitle ? 'left' : 'center',
        headerTitleStyle: {
          fontFamily: fonts.styleName(fontFamily),
          color: textColor ?? (fogGradient ? colors.text.emphasis : '#FFFFFF'),
          fontSize: titleSize,
          fontWeight: '800',
        },
        headerLeft: backButtonPosition === 'left' ? button : undefined,
        headerRight: backButtonPosition === 'right' ? button : undefined,
      };
    },
  };
}

function HeaderButton({ icon }: { readonly icon: 'close' | 'back' }) {
  const { colors, size } = useTheme();
  const navigation = useNavigation();
  const diameter = size.navButton;
  return (
    <OrvikButton
      icon={{ name: icon === 'close' ? 'close' : 'arrow_back', type: 'material', color: 'primary' }}
      accessibilityLabel={translate(icon === 'close' ? 'buttons.close' : 'buttons.back')}
      testID={`header-${icon}-button`}
      hitSlop={HIT_SLOP}
      onPress={() => navigation.goBack()}
      style={[
        { width: diameter, height: diameter, minWidth: diameter, minHeight: diameter },
        { backgroundColor: colors.background.grouped },
        styles.round,
      ]}
    />
  );
}

const styles = StyleSheet.create({
  round: { paddingVertical: 0, paddingHorizontal: 0, overflow: 'hidden', borderWidth: 0 },
});
