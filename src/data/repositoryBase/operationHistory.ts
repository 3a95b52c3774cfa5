/**
 * The last operations of all repositories with their times. Every operation passes here, so it only notes them;
 * `metrics.ts` says what they tell.
 */
import { generateShortId } from '@/core/util/ids';

type Metadata = Record<string, unknown>;

interface OperationOutcome {
  errorType?: string;
  recordCount?: number;
  queryComplexity?: number;
  cacheHit?: boolean;
  metadata?: Metadata;
}

export interface OperationGroup {
  operationType: string;
  schemaName: string;
  serviceName: string;
}

export interface OperationRecord extends OperationGroup, OperationOutcome {
  startTime: number;
  endTime: number;
  duration: number;
  success: boolean;
}

const LONGEST_HISTORY = 500;

export class OperationHistory {
  /** Oldest first. */
  operations: OperationRecord[] = [];
  isEnabled = true;
  onRecorded: ((operation: OperationRecord) => void) | null = null;
  private readonly pending = new Map<string, { startTime: number; metadata?: Metadata }>();

  /** Answers the id that ends it; an empty one while nothing is recorded. */
  startOperation(operation: string, schemaName: string, _serviceName: string, metadata?: Metadata): string {
    if (!this.isEnabled) return '';
    const operationId = `${operation}_${schemaName}_${generateShortId()}`;
    this.pending.set(operationId, { startTime: Date.now(), metadata });
    return operationId;
  }

  endOperation(
    operationId: string,
    operationType: string,
    schemaName: string,
    serviceName: string,
    success: boolean,
    { errorType, recordCount, queryComplexity, cacheHit, metadata }: OperationOutcome = {},
  ): void {
    const started = this.pending.get(operationId);
    this.pending.delete(operationId);
    if (!this.isEnabled || !started) return;
    const { startTime } = started;
    const endTime = Date.now();
    // Written out, because spreading takes as long as a read.
    this.recordOperation({
      operationType,
      schemaName,
      serviceName,
      startTime,
      endTime,
      duration: endTime - startTime,
      success,
      errorType,
      recordCount,
      queryComplexity,
      cacheHit,
      metadata: metadata ? { ...started.metadata, ...metadata } : started.metadata,
    });
  }

  recordOperation(operation: OperationRecord): void {
    this.operations.push(operation);
    if (this.operations.length > LONGEST_HISTORY) this.operations.shift();
    this.onRecorded?.(operation);
  }
}

export const operationHistory = new OperationHistory();
