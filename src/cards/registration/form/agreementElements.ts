/** A brand's terms stand at the end of its form, wherever its template has them. */
import { AGREEMENTS } from '@/cards/forms/formTemplates';
import { filterViewElements, getViewFieldName, type ViewElement } from '@/forms/definition/viewElements';

interface SplitElements {
  /** Without sections that held nothing else. */
  readonly inputElements: readonly ViewElement[];
  readonly agreementElements: readonly ViewElement[];
}

export function extractAgreementElements(elements: readonly ViewElement[]): SplitElements {
  const agreementElements: ViewElement[] = [];
  const inputElements = filterViewElements(elements, (element) => {
    if (!AGREEMENTS.has(getViewFieldName(element))) return true;
    agreementElements.push(element);
    return false;
  });
  return { inputElements, agreementElements };
}
