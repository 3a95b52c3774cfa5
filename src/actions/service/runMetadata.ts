import { generateShortId } from '@/core/util/ids';
import { clock } from '@/platform/clock';
import type { ActionMetadata, CommandResult } from '../types';

/** Notes when a run begins, and tells with its result how it went. */
export function beginRun() {
  const startedAt = clock.monotonic();
  const correlationId = `action_${generateShortId()}`;
  const elapsed = (): number => Math.round(clock.monotonic() - startedAt);
  return {
    correlationId,
    elapsed,
    describe: (result: CommandResult, source: ActionMetadata['source']): CommandResult => ({
      ...result,
      metadata: { executionTime: elapsed(), retryCount: 0, source, version: '1.0.0', correlationId },
    }),
  };
}
