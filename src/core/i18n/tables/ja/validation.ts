import type { Texts } from '../en/table';

export const validation: Texts<'validation'> = {
  isRequired: '入力してください',
  invalid: 'もう一度ご確認ください',
  mustAgree: '続けるには同意が必要です',
  email: 'name@example.com のように、メールアドレスをすべて入力してください',
  name: '文字を使ってお名前を入力してください',
  url: 'example.com のように、ウェブアドレスをすべて入力してください',
  number: '数字を入力してください',
  minLength_one: '{{count}}文字以上で入力してください',
  minLength_other: '{{count}}文字以上で入力してください',
  maxLength_one: '{{count}}文字以内で入力してください',
  maxLength_other: '{{count}}文字以内で入力してください',
  minItems: '{{count}}件以上お選びください',
  maxItems: '{{count}}件までお選びいただけます',
  minimum: '{{count}}以上で入力してください',
  maximum: '{{count}}以下で入力してください',
  minAge: '{{count}}歳以上の方が対象です',
  maxAge: '生まれた年をご確認ください',
  dateAfter: '「{{date}}」より後の日付をお選びください',
};
