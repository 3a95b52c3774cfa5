import type { Texts } from '../en/table';

export const validation: Texts<'validation'> = {
  isRequired: '請填寫此欄',
  invalid: '請檢查此欄',
  mustAgree: '請先同意才能繼續',
  email: '請輸入完整的電子郵件地址，例如 name@example.com',
  name: '請輸入包含文字的姓名',
  url: '請輸入完整的網址，例如 example.com',
  number: '請輸入數字',
  minLength_one: '請至少輸入 {{count}} 個字元',
  minLength_other: '請至少輸入 {{count}} 個字元',
  maxLength_one: '最多 {{count}} 個字元',
  maxLength_other: '最多 {{count}} 個字元',
  minItems: '請至少選擇 {{count}} 項',
  maxItems: '最多選擇 {{count}} 項',
  minimum: '請輸入不小於 {{count}} 的數字',
  maximum: '請輸入不大於 {{count}} 的數字',
  minAge: '需年滿 {{count}} 歲',
  maxAge: '請檢查出生年份',
  dateAfter: '請選擇晚於「{{date}}」的日期',
};
