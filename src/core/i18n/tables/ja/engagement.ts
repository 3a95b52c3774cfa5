import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}}さんからカードが届きました' },
  dialogs: { joinAndGet: '入会すると' },
};
