/** Groups fields under a title, and lists below them what is wrong with them. */
import { Fragment, type ReactNode, useMemo, useState } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import type { ValidationPlacement } from '@/forms/fields/fieldProps';
import { FormValidation } from '@/forms/form/FormValidation';
import { useFormSettings } from '@/forms/form/formSettings';
import type { FormStyles } from '@/forms/form/formStyles';
import { SectionProvider, type SectionValue } from '@/forms/form/sectionContext';
import type { FormVariant } from '@/forms/labels/labelLayout';
import { edge } from '@/platform/ownColors';
import { Divider } from '@/shared/ui/controls/Divider';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AccordionGroup } from './AccordionGroup';
import { useDrawnChildren } from './drawnChildren';

interface FormSectionProps extends ViewProps {
  readonly title?: string;
  readonly description?: string;
  readonly styles?: FormStyles['section'];
  readonly variant?: FormVariant;
  readonly validationPlacement?: ValidationPlacement;
  /** The fields to list messages of, in this order; all of the section unless given. */
  readonly validationScope?: readonly string[];
  readonly validationScopePrefix?: string;
  /** Fields that fold take turns. */
  readonly accordion?: boolean;
  readonly onAccordionExpandedChange?: (name: string) => void;
}

export function FormSection({
  title,
  description,
  styles: own,
  variant: ownVariant,
  validationPlacement,
  validationScope,
  validationScopePrefix,
  accordion = false,
  onAccordionExpandedChange,
  style,
  children,
  ...rest
}: FormSectionProps) {
  const settings = useFormSettings();
  const formWide = settings.styles?.section;
  const variant = ownVariant ?? settings.variant;
  const [names, section] = useFieldNames();
  const { spacing } = useTheme();
  const placed = useDrawnChildren(children);

  const isListed = (validationPlacement ?? settings.validationPlacement) === 'section';
  const listed = validationScope?.length
    ? validationScope.filter((name) => names.includes(name))
    : names.filter((name) => name.startsWith(validationScopePrefix ?? ''));
  const messages = isListed && listed.length > 0 ? <FormValidation scope={listed} /> : null;
  if (!placed.some(({ isDrawn }) => isDrawn)) {
    return (
      <SectionProvider value={section}>
        {children}
        {/* Fields that nobody sees can hold the form up, too. */}
        {messages}
      </SectionProvider>
    );
  }
  const fields = placed.map(({ key, child, isDrawn, follows }) => (
    <Fragment key={key}>
      {isDrawn && follows && variant !== 'traditional' ? (
        <Divider
          color="secondary"
          // From where the texts begin to where they end.
          style={[variant === 'material' && { marginHorizontal: spacing.md }, formWide?.divider, own?.divider]}
        />
      ) : null}
      {child}
    </Fragment>
  ));
  return (
    <SectionProvider value={section}>
      <View {...rest} style={[{ marginVertical: spacing.sm }, formWide?.container, own?.container, style]}>
        {title ? (
          <OrvikText
            color="secondary"
            weight="bold"
            accessibilityRole="header"
            style={[styles.title, { marginBottom: spacing.sm }, formWide?.title, own?.title]}
          >
            {title}
          </OrvikText>
        ) : null}
        {description ? (
          <OrvikText
            color="secondary"
            size="tip1"
            style={[{ marginBottom: spacing.sm }, formWide?.description, own?.description]}
          >
            {description}
          </OrvikText>
        ) : null}
        <SectionContent variant={variant} style={[formWide?.content, own?.content]}>
          {accordion ? <AccordionGroup onExpandedChange={onAccordionExpandedChange}>{fields}</AccordionGroup> : fields}
        </SectionContent>
        {messages}
      </View>
    </SectionProvider>
  );
}

/** The names of the fields that stand in the section, in the order in which they came. */
function useFieldNames(): [names: readonly string[], section: SectionValue] {
  const [names, setNames] = useState<readonly string[]>([]);
  const section = useMemo<SectionValue>(() => {
    let known: readonly string[] = [];
    const keep = (next: readonly string[]) => {
      known = next;
      setNames(next);
    };
    return {
      registerField: (name) => keep(known.includes(name) ? known : [...known, name]),
      unregisterField: (name) => keep(known.filter((other) => other !== name)),
      getRegisteredFields: () => known,
    };
  }, []);
  return [names, section];
}

interface SectionContentProps extends Pick<ViewProps, 'style'> {
  readonly variant: FormVariant;
  readonly children: ReactNode;
}

function SectionContent({ variant, style, children }: SectionContentProps) {
  const { colors, borderRadius, spacing } = useTheme();
  const look =
    variant === 'traditional'
      ? { gap: spacing.md }
      : {
          ...edge,
          overflow: 'hidden' as const,
          backgroundColor: colors.background.grouped,
          borderRadius: borderRadius.xl,
          paddingHorizontal: variant === 'compact' ? spacing.lg : spacing.xxs,
          // The last value has no line below it that would keep it off the edge.
          paddingVertical: spacing.xs,
        };
  return <View style={[look, style]}>{children}</View>;
}

const styles = StyleSheet.create({ title: { textTransform: 'uppercase' } });
