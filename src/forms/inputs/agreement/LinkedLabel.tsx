/** A text in which placeholders are links. */
import type { StyleProp, TextStyle } from 'react-native';
import type { LabelLink } from '@/forms/inputs/kit/inputConfigs';
import { onKeys } from '@/shared/ui/controls/keys';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { ColorName } from '@/shared/ui/theme/roles';
import { parseTemplate } from './linkTemplate';

interface LinkedLabelLink extends Omit<LabelLink, 'url'> {
  readonly onPress?: () => void;
}

interface LinkedLabelProps {
  readonly template: string;
  readonly links: readonly LinkedLabelLink[];
  readonly color?: ColorName;
  readonly disabled?: boolean;
  readonly style?: StyleProp<TextStyle>;
  readonly linkStyle?: StyleProp<TextStyle>;
}

const UNDERLINE: TextStyle = { textDecorationLine: 'underline' };
const BOLD: TextStyle = { fontWeight: 'bold' };
const VARIANTS: Readonly<Record<NonNullable<LabelLink['variant']>, StyleProp<TextStyle>>> = {
  normal: undefined,
  bold: BOLD,
  underline: UNDERLINE,
  boldUnderline: [BOLD, UNDERLINE],
};

export function LinkedLabel({
  template,
  links,
  color = 'secondary',
  disabled = false,
  style,
  linkStyle,
}: LinkedLabelProps) {
  const known = new Map(links.map((link) => [link.key, link]));
  const segments = parseTemplate(template, new Set(known.keys()));
  const ink = disabled ? 'disabled' : color;
  return (
    <OrvikText color={ink} style={style}>
      {segments.map((segment, index) => {
        const link = 'key' in segment ? known.get(segment.key) : undefined;
        // Segments have no name of their own, and their order is the text's.
        const key = `${index}`;
        if (!link) {
          return (
            <OrvikText nested key={key} color={ink} style={style}>
              {'text' in segment ? segment.text : ''}
            </OrvikText>
          );
        }
        const { text, color: linkColor = 'info', variant = 'underline', onPress } = link;
        const press = disabled ? undefined : onPress;
        return (
          <OrvikText
            nested
            key={key}
            color={disabled ? 'disabled' : linkColor}
            style={[style, VARIANTS[variant] ?? UNDERLINE, linkStyle]}
            onPress={press}
            {...(press && { accessibilityRole: 'link', tabIndex: 0, ...onKeys({ Enter: press }) })}
          >
            {text}
          </OrvikText>
        );
      })}
    </OrvikText>
  );
}
LinkedLabel.displayName = 'LinkedLabel';
