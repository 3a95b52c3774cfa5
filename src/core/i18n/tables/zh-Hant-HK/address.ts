import type { Texts } from '../en/table';

export const address: Texts<'address'> = {
  floor: '樓層',
  suggestions: '{{count}} 項建議',
  searchFailed: '暫時無法載入建議。你可以繼續輸入地址。',
  detailsFailed: '無法載入地址詳情。請選擇其他建議，或自行輸入地址。',
};
