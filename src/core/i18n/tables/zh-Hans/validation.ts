import type { Texts } from '../en/table';

export const validation: Texts<'validation'> = {
  isRequired: '请填写此项',
  invalid: '请检查此项',
  mustAgree: '请先同意才能继续',
  email: '请输入完整的电子邮箱地址，例如 name@example.com',
  name: '请输入包含文字的姓名',
  url: '请输入完整的网址，例如 example.com',
  number: '请输入数字',
  minLength_one: '请至少输入 {{count}} 个字符',
  minLength_other: '请至少输入 {{count}} 个字符',
  maxLength_one: '最多 {{count}} 个字符',
  maxLength_other: '最多 {{count}} 个字符',
  minItems: '请至少选择 {{count}} 项',
  maxItems: '最多选择 {{count}} 项',
  minimum: '请输入不小于 {{count}} 的数',
  maximum: '请输入不大于 {{count}} 的数',
  minAge: '需年满 {{count}} 岁',
  maxAge: '请检查出生年份',
  dateAfter: '请选择晚于“{{date}}”的日期',
};
