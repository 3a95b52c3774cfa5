/** What a check-in answers. */
import type { Spot, SpotIssue, SpotSession, SpotValidation } from './types';

const CHECKS = ['placeOpen', 'spotAvailable', 'cardEligible', 'capacityOk', 'reservationOk'] as const;
const NOWHERE = { lat: 0, lng: 0 };

interface ValidationResults {
  spotData: SpotValidation;
  /** Only whether it passed. Where somebody was stays with the check itself. */
  gpsValidation: {
    valid: boolean;
    distance: number;
    accuracy: number;
    userPosition: typeof NOWHERE;
    spotPosition: typeof NOWHERE;
  };
  businessRules: SpotValidation & { checks: Readonly<Record<(typeof CHECKS)[number], boolean>> };
}

export interface CheckInResult {
  success: boolean;
  /** With success only. */
  session?: SpotSession;
  spot?: Spot;
  errors: SpotIssue[];
  warnings: SpotIssue[];
  validationResults: ValidationResults;
}

const silent = (valid: boolean): SpotValidation => ({ valid, errors: [], warnings: [] });

function resultsOf(spotData: SpotValidation, businessRules: SpotValidation): ValidationResults {
  const { valid } = businessRules;
  const checks = Object.fromEntries(
    CHECKS.map((check) => [check, valid]),
  ) as ValidationResults['businessRules']['checks'];
  return {
    spotData,
    gpsValidation: { valid, distance: 0, accuracy: 0, userPosition: NOWHERE, spotPosition: NOWHERE },
    businessRules: { ...businessRules, checks },
  };
}

export const accept = (session: SpotSession, warnings: SpotIssue[]): CheckInResult => ({
  success: true,
  session,
  spot: session.spot,
  errors: [],
  warnings,
  validationResults: resultsOf(silent(true), { valid: true, errors: [], warnings }),
});

/** `refusedBy` says whose answer the errors are. A failure on the way is nobody's. */
export function refuse(
  errors: SpotIssue[],
  warnings: SpotIssue[] = [],
  refusedBy?: 'spotData' | 'businessRules' | 'failure',
): CheckInResult {
  const found = { valid: false, errors, warnings };
  const spotData = refusedBy === 'spotData' ? found : silent(refusedBy !== 'failure');
  const validationResults = resultsOf(spotData, refusedBy === 'businessRules' ? found : silent(false));
  return { success: false, errors, warnings, validationResults };
}
