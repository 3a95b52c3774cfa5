import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'お世話になっております。\n\n一部の情報が不足しているため、次のカードを追加できません。\n\nカード：{{cardId}}\n日時：{{timestamp}}',
};
