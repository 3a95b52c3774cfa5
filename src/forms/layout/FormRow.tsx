import { Fragment } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { useFormSettings } from '@/forms/form/formSettings';
import type { FormStyles } from '@/forms/form/formStyles';
import { RowProvider } from '@/forms/form/rowContext';
import { Divider } from '@/shared/ui/controls/Divider';
import { useDrawnChildren } from './drawnChildren';

interface FormRowProps extends ViewProps {
  readonly align?: ViewStyle['alignItems'];
  readonly justify?: ViewStyle['justifyContent'];
  readonly gap?: number;
  readonly styles?: FormStyles['row'];
}

/** Fields side by side. */
export function FormRow({
  align = 'center',
  justify = 'flex-start',
  gap = 0,
  styles: own,
  style,
  children,
  ...rest
}: FormRowProps) {
  const formWide = useFormSettings().styles?.row;
  const placed = useDrawnChildren(children);
  if (!placed.some(({ isDrawn }) => isDrawn)) return <>{children}</>;
  return (
    <View
      {...rest}
      style={[
        styles.row,
        { alignItems: align, justifyContent: justify, gap },
        formWide?.container,
        own?.container,
        style,
      ]}
    >
      <RowProvider value>
        {placed.map(({ key, child, isDrawn, follows }) => (
          <Fragment key={key}>
            {isDrawn && follows ? <Divider direction="vertical" style={[formWide?.divider, own?.divider]} /> : null}
            {child}
          </Fragment>
        ))}
      </RowProvider>
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', width: '100%' } });
