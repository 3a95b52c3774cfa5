/** The explanation of a permission alone, for whoever places it in a surface of their own. */
import { type ExplainedPermission, explanationOf } from './explanations';
import { SheetQuestion } from './SheetQuestion';

interface PrimerContentProps extends ExplainedPermission {
  readonly onGrant: () => void;
  readonly onDismiss: () => void;
}

const nothing = () => undefined;

export const PrimerContent = ({ onGrant, onDismiss, ...explained }: PrimerContentProps) => (
  <SheetQuestion
    {...explanationOf(explained)}
    onAnswer={onGrant}
    onClose={onDismiss}
    setFooter={nothing}
    safeAreaBottomInset={0}
  />
);
