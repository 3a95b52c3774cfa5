import type { Texts } from '../en/table';

export const configurator: Texts<'configurator'> = {
  pleaseComplete: 'Silakan pilih: {{category}}',
  chosen: 'Dipilih',
};
