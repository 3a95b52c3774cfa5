/** The gallery's page of primitives: text, buttons, dialogs and the tokens they are made of. */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BlurView } from '@/platform/blur';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { SlideButton } from '@/shared/ui/buttons/SlideToConfirm';
import { TESVO_NAMES } from '@/shared/ui/primitives/glyphs';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DEFAULT_BLUR_AMOUNT, getElementBlurType } from '@/shared/ui/theme/layout';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { BrandTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { FONT_SIZE, type FontSizeKey, TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import { Overlays } from './Overlays';
import { Panel, Row, Section } from './parts';

export default function Kit() {
  return (
    <>
      <Overlays />
      <ExampleRows />
      <TextRoles />
      <Buttons />
      <Bar />
      <Confirmations />
      <Rings />
      <Brands />
      <TypeScale />
      <Icons />
    </>
  );
}

const EXAMPLES = [
  { icon: 'coffee', name: 'Harbour Roasters', detail: '3 stamps to your next coffee', value: '9 / 12', color: 'brand' },
  { icon: 'offer-filled', name: 'Two for one', detail: 'Ends tomorrow', value: '-50 %', color: 'success' },
  { icon: 'ticket-filled', name: 'Night of the lanterns', detail: 'Gate B, 19:30', value: '2', color: 'info' },
] as const;

function ExampleRows() {
  const { colors, spacing, borderWidth, size } = useTheme();
  return (
    <Section title="Today">
      <Panel>
        {EXAMPLES.map(({ icon, name, detail, value, color }, index) => (
          <View
            key={name}
            style={[
              styles.line,
              { gap: spacing.md },
              index > 0 && {
                borderTopWidth: borderWidth.xxs,
                borderTopColor: colors.border.tertiary,
                paddingTop: spacing.md,
              },
            ]}
          >
            <View
              style={[
                styles.middle,
                {
                  width: size.m44,
                  height: size.m44,
                  borderRadius: size.m12,
                  backgroundColor: colors.background.grouped,
                },
              ]}
            >
              <OrvikIcon name={icon} size="heading2" color={color} />
            </View>
            <View style={styles.grow}>
              <OrvikText size="body2" weight="bold">
                {name}
              </OrvikText>
              <OrvikText size="caption1" color="tertiary">
                {detail}
              </OrvikText>
            </View>
            <OrvikText size="body2" color={color} weight="bold">
              {value}
            </OrvikText>
          </View>
        ))}
      </Panel>
    </Section>
  );
}

function TextRoles() {
  return (
    <Section title="Text">
      <Row>
        {(['emphasis', 'primary', 'secondary', 'tertiary', 'disabled', 'brand'] as const).map((role) => (
          <OrvikText key={role} color={role}>
            {role}
          </OrvikText>
        ))}
      </Row>
      <Row>
        {(['success', 'error', 'warning', 'info'] as const).map((role) => (
          <OrvikText key={role} color={role} weight="bold">
            {role}
          </OrvikText>
        ))}
      </Row>
    </Section>
  );
}

function Buttons() {
  const [isSaving, setSaving] = useState(false);
  const save = () => {
    setSaving(true);
    setTimeout(() => setSaving(false), 2000);
  };
  return (
    <Section title="Buttons">
      <OrvikButton title="Add to wallet" icon={{ name: 'add-card' }} />
      <Row>
        {(['solid', 'outline', 'glow', 'blur', 'clear'] as const).map((variant) => (
          <OrvikButton key={variant} variant={variant} size="sm" title={variant} />
        ))}
      </Row>
      <Row>
        {(['primary', 'secondary', 'tertiary', 'brandSecondary', 'success', 'error', 'warning', 'info'] as const).map(
          (color) => (
            <OrvikButton key={color} color={color} size="sm" title={color} />
          ),
        )}
      </Row>
      <Row>
        {(['xxs', 'xs', 'sm', 'md', 'lg'] as const).map((size) => (
          <OrvikButton key={size} size={size} title={size} icon={{ name: 'check' }} color="secondary" />
        ))}
      </Row>
      <Row>
        <OrvikButton title="Disabled" disabled />
        <OrvikButton title="Disabled" variant="outline" disabled />
        <OrvikButton title="Loading" loading={{}} />
        <OrvikButton title="Save" loading={isSaving ? {} : undefined} onPress={save} />
      </Row>
      <OrvikButton
        title="Pay at the table"
        subtitle="No service fee"
        size="lg"
        color="primary"
        icon={{ name: 'arrow-forward', position: 'right' }}
      />
      <Row>
        <OrvikButton variant="glow" title="Scan" icon={{ name: 'scan' }} />
        <IconButton icon={{ name: 'qrcode' }} accessibilityLabel="Show code" />
        <IconButton icon={{ name: 'favorite' }} variant="solid" accessibilityLabel="Favourite" />
        <IconButton icon={{ name: 'share-outline' }} variant="outline" accessibilityLabel="Share" />
        <NavButton title="Edit" />
      </Row>
    </Section>
  );
}

/** The tab bar's measures, with what it is made of. */
function Bar() {
  const { mode, spacing, shadow, size } = useTheme();
  const { HEIGHT, ICON_SIZE } = TAB_BAR_CONSTANTS;
  const pill = { height: HEIGHT, borderRadius: HEIGHT / 2 };
  return (
    <Section title="Tab bar">
      <View style={[styles.line, styles.middle, { gap: spacing.sm }]}>
        <View style={[pill, shadowStyle(shadow.primary)]}>
          <BlurView
            blurType={getElementBlurType(mode)}
            blurAmount={DEFAULT_BLUR_AMOUNT}
            style={[styles.line, styles.clipped, pill, { paddingHorizontal: spacing.sm + spacing.xxs }]}
          >
            {(['card', 'card-library', 'user-outline'] as const).map((name, index) => (
              <View key={name} style={[styles.middle, { width: HEIGHT, height: HEIGHT }]}>
                <OrvikIcon name={name} size={ICON_SIZE} color={index === 0 ? 'brand' : 'secondary'} />
              </View>
            ))}
          </BlurView>
        </View>
        <IconButton
          icon={{ name: 'search', size: ICON_SIZE * 0.75 }}
          size={size.tabBar}
          color="primary"
          accessibilityLabel="Search cards"
        />
      </View>
    </Section>
  );
}

function Confirmations() {
  const [isProceeding, setProceeding] = useState(false);
  const redeem = () => {
    setProceeding(true);
    setTimeout(() => setProceeding(false), 2000);
  };
  return (
    <Section title="Slide to confirm">
      <SlideButton
        title="Slide to redeem"
        titleStyle={styles.bold}
        proceeding={isProceeding}
        onConfirm={redeem}
        testID="slide"
      />
      <SlideButton title="Slide to check in" titleStyle={styles.bold} color="success" proceeding />
    </Section>
  );
}

function Rings() {
  return (
    <Section title="Progress">
      <Row>
        {(['loading', 'success', 'failed', 'error'] as const).map((status) => (
          <OrvikLoading key={status} status={status} size="lg" text={status} />
        ))}
      </Row>
    </Section>
  );
}

const BRANDS = [
  { name: 'Harbour', primary: '#0f5c4d' },
  { name: 'Lumen', primary: '#f7d046' },
  { name: 'Cassis', primary: '#a3165a' },
];

function Brands() {
  return (
    <Section title="Brands">
      {BRANDS.map(({ name, primary }) => (
        <BrandTheme key={name} brand={{ light: { primary }, dark: { primary } }}>
          <Panel>
            <Row>
              <View style={styles.grow}>
                <OrvikText size="title1" weight="bold" color="brand">
                  {name}
                </OrvikText>
                <OrvikText size="caption1" color="secondary">
                  In the colours that the brand sends
                </OrvikText>
              </View>
              <OrvikButton size="sm" title="Join" />
              <OrvikButton size="sm" title="More" variant="outline" />
            </Row>
          </Panel>
        </BrandTheme>
      ))}
    </Section>
  );
}

function TypeScale() {
  const sizes = Object.keys(FONT_SIZE) as FontSizeKey[];
  return (
    <Section title="Type">
      {sizes.map((size) => (
        <OrvikText key={size} size={size} numberOfLines={1}>
          {`${FONT_SIZE[size]} ${size}`}
        </OrvikText>
      ))}
    </Section>
  );
}

function Icons() {
  const { spacing } = useTheme();
  return (
    <Section title="Icons">
      <View style={[styles.row, { gap: spacing.lg }]}>
        {TESVO_NAMES.map((name) => (
          <OrvikIcon key={name} name={name} size="heading3" color="secondary" />
        ))}
      </View>
    </Section>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  line: { flexDirection: 'row', alignItems: 'center' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  grow: { flex: 1 },
  clipped: { overflow: 'hidden' },
  bold: { fontWeight: 'bold' },
});
