import { FormActionCommand } from '@/actions/commands/form/formCommand';
import { getPartyServices } from '@/core/services';
import { PickerModalContent } from '@/forms/inputs/pickers/PickerModalContent';
import { validateForm } from '@/forms/validation/validateForm';
import { pickerModal } from '@/shared/ui/modals/pickerModal';
import type { Area } from './area';

export const forms = {
  commands: { form: () => new FormActionCommand(getPartyServices, validateForm) },
  modals: { picker: (request) => pickerModal(PickerModalContent)(request) },
} satisfies Area;
