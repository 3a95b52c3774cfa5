import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: 'Sila pilih: {{category}}',
  chosen: 'Dipilih',
};
