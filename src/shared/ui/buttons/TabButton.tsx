import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { OrvikButton, type OrvikButtonProps } from './OrvikButton';

/** A button that fills its place in a tab bar. */
export const TabButton = memo(function TabButton({ style, ...rest }: OrvikButtonProps) {
  return <OrvikButton variant="clear" size="sm" {...rest} style={[styles.tab, style]} />;
});
TabButton.displayName = 'OrvikTabButton';

const styles = StyleSheet.create({
  tab: {
    minWidth: 50,
    minHeight: '100%',
    height: '100%',
    paddingVertical: 0,
    paddingHorizontal: 8,
    backgroundColor: 'transparent',
    borderWidth: 0,
  },
});
