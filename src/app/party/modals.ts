/** The modals that areas bring for requests over the event bus. */
import type { ModalHandlers } from '@/shared/ui/modals/modalTypes';

export const modals: ModalHandlers = {};
