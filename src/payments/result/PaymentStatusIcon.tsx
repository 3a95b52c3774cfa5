/** Turns while the payment runs, and closes as what it came to. */
import { useEffect } from 'react';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { OrvikLoading } from '@/shared/ui/primitives/OrvikLoading';
import { SoundName } from '@/shared/ui/sounds/catalogue';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface PaymentStatusIconProps {
  /** Undefined as long as it runs. */
  readonly result: 'success' | 'fail' | undefined;
  /** For what has made a sound of its own. */
  readonly suppressSuccessSound?: boolean;
}

export function announce(type: 'notificationSuccess' | 'notificationError', sound: SoundName | null): void {
  feel(type);
  if (sound) emitSystemEvent(Events.UI_PLAY_SOUND, { sound }, undefined, 'PaymentStatusIcon');
}

export function PaymentStatusIcon({ result, suppressSuccessSound = false }: PaymentStatusIconProps) {
  const { info } = useTheme().colors.semantic;

  // Good news at once; bad news when the cross can be seen.
  useEffect(() => {
    if (result === 'success') announce('notificationSuccess', suppressSuccessSound ? null : SoundName.SUCCESS);
  }, [result, suppressSuccessSound]);
  const handleDrawn = (): void => {
    if (result === 'fail') announce('notificationError', SoundName.FAIL);
  };

  return (
    <OrvikLoading
      size="sm"
      result={result && result === 'success'}
      color={info.main}
      emptyColor="transparent"
      spinDuration={800}
      spinGap={25}
      onAnimationComplete={handleDrawn}
    />
  );
}
