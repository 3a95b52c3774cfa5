import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {};
