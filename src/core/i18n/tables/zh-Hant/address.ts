import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: '樓層',
  suggestions: '{{count}} 項建議',
  searchFailed: '目前無法載入建議。你可以繼續輸入地址。',
  detailsFailed: '無法載入地址詳細資料。請選擇其他建議，或手動輸入地址。',
};
