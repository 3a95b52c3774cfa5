import { useState } from 'react';
import type { PlanOption } from './presentment/plans';

const NO_PLANS: readonly PlanOption[] = [];

/** The plan that the person has chosen; the longest, which is the last one, until they do. */
export function usePaywallPlanSelection(plans: readonly PlanOption[] = NO_PLANS) {
  const [choice, setChoice] = useState({ index: plans.length - 1, among: plans.length });
  // Other plans than those that the person chose from are a new question.
  const selectedIndex = choice.among === plans.length ? choice.index : plans.length - 1;
  return {
    selectedIndex,
    selectedPlan: plans[selectedIndex],
    selectPlan: (index: number) => setChoice({ index, among: plans.length }),
  };
}
