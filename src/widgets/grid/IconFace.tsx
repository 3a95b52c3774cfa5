/** What stands in a widget's circle: a glyph, a picture or a figure, as its definition says. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import type { ColorName } from '@/shared/ui/theme/roles';
import type { WidgetIcon, WidgetIconProps } from '../types';
import { WidgetIconStyle } from '../vocabulary';
import { formatIconValue } from './iconValue';
import { WIDGET_LAYOUT } from './layout';

/** A circle has room for this much more. */
const MOST_SCALED = 1.2;

interface FaceProps {
  readonly icon: WidgetIcon;
  readonly duoIcon?: WidgetIcon;
  readonly value?: number | string;
  readonly color?: ColorName;
  /** The circle's diameter. */
  readonly diameter: number;
}

interface GlyphProps extends Pick<FaceProps, 'icon' | 'color'> {
  readonly size: number;
  readonly otherwise?: string;
}

const scalingOf = ({ allowFontScaling = false, maxFontSizeMultiplier = MOST_SCALED }: WidgetIconProps) => ({
  allowFontScaling,
  maxFontSizeMultiplier,
});

/** The widget's own label names it; its glyph says nothing more. */
function Glyph({ icon, color, size, otherwise = 'help' }: GlyphProps) {
  const { name, type, color: own, size: ownSize, containerStyle, iconStyle } = icon.props;
  const set = type === 'material' || !name ? 'material' : 'tesvo';
  const glyph = (
    <OrvikIcon
      name={name || otherwise}
      type={set}
      size={ownSize ?? size}
      color={own ?? color}
      {...scalingOf(icon.props)}
      style={iconStyle}
      accessible={false}
      accessibilityElementsHidden
      aria-hidden
    />
  );
  return containerStyle ? <View style={containerStyle}>{glyph}</View> : glyph;
}

function Picture({
  uri,
  size,
  radius = 0,
  fit,
}: {
  uri?: string;
  size: number;
  radius?: number;
  fit: 'contain' | 'cover';
}) {
  if (!uri) return null;
  return (
    <CachedImage
      source={{ uri }}
      resizeMode={fit}
      cacheProfile="immutable"
      accessibilityLabel=""
      style={{ width: size, height: size, borderRadius: radius }}
    />
  );
}

function Figure({ icon, value = 0, color, diameter }: FaceProps) {
  return (
    <OrvikText
      size={Math.round(diameter * 0.4)}
      weight="bold"
      color={color}
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.4}
      {...scalingOf(icon.props)}
      style={[styles.centred, { width: Math.round(diameter * 0.8) }, icon.props.iconStyle]}
    >
      {formatIconValue(value)}
    </OrvikText>
  );
}

const glyphOf = (diameter: number): number => Math.round(diameter * WIDGET_LAYOUT.GLYPH);

const FACES: { readonly [Style in WidgetIconStyle]: (props: FaceProps) => ReactNode } = {
  icon: ({ icon, color, diameter }) => <Glyph icon={icon} color={color} size={glyphOf(diameter)} />,
  duo: ({ icon, duoIcon, color, diameter }) => (
    <>
      <View style={[FIXED_POSITION, styles.middle, styles.faint]}>
        {duoIcon && (
          <Glyph icon={duoIcon} color={color} size={Math.round(glyphOf(diameter) * 1.33)} otherwise="circle" />
        )}
      </View>
      <Glyph icon={icon} color={color} size={glyphOf(diameter)} />
    </>
  ),
  image: ({ icon, diameter }) => <Picture uri={icon.url} size={glyphOf(diameter)} fit="contain" />,
  screen: ({ icon, diameter }) => <Picture uri={icon.url} size={diameter} radius={diameter / 2} fit="cover" />,
  appicon: ({ icon, diameter }) => {
    const size = Math.round(diameter * 0.7);
    return <Picture uri={icon.url} size={size} radius={Math.round(size * 0.22)} fit="cover" />;
  },
  value: (props) => <Figure {...props} />,
  badge: ({ icon, diameter }) => {
    const size = Math.round(diameter * 0.625);
    return (
      <View style={[styles.middle, styles.disc, { width: size, height: size, borderRadius: size / 2 }]}>
        <Glyph icon={icon} color="#FFFFFF" size={Math.round(size * 0.6)} otherwise="notifications" />
      </View>
    );
  },
  both: ({ icon, value = 0, color, diameter }) => (
    <View style={styles.pair}>
      <Glyph icon={icon} color={color} size={Math.round(glyphOf(diameter) * 0.9)} otherwise="location_on" />
      <OrvikText size={Math.round(glyphOf(diameter) * 0.4)} weight="600" color={color} allowFontScaling={false}>
        {String(value)}
      </OrvikText>
    </View>
  ),
};

export function IconFace(props: FaceProps) {
  const style = Object.values(WidgetIconStyle).find((known) => known === props.icon.style);
  return FACES[style ?? WidgetIconStyle.ICON](props);
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
  faint: { opacity: 0.2 },
  disc: { backgroundColor: '#D70015' },
  pair: { flexDirection: 'row', alignItems: 'flex-end' },
});
