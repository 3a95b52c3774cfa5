import { View } from 'react-native';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { FulfillmentMethod } from '../../bag/methods';
import { createSectionStyles } from '../../bagScreen/frame';
import { TypeSelection } from '../TypeSelection';
import { StepFrame, type StepProps } from './StepFrame';

interface TypeStepProps extends StepProps<FulfillmentMethod> {
  readonly options: readonly FulfillmentMethod[];
}

export function TypeStep({ options, onAnswer, ...step }: TypeStepProps) {
  const { content } = createSectionStyles(useTheme());
  return (
    <StepFrame {...step} onAnswer={onAnswer}>
      <View style={content}>
        <TypeSelection options={options} onSelect={onAnswer} />
      </View>
    </StepFrame>
  );
}
