import type { FulfillmentMethod } from '../../bag/methods';
import { TypeSelection } from '../TypeSelection';
import { StepFrame, type StepProps } from './StepFrame';

interface TypeStepProps extends StepProps<FulfillmentMethod> {
  readonly options: readonly FulfillmentMethod[];
}

export function TypeStep({ options, onAnswer, ...step }: TypeStepProps) {
  return (
    <StepFrame {...step} onAnswer={onAnswer}>
      <TypeSelection options={options} onSelect={onAnswer} />
    </StepFrame>
  );
}
