import type { Texts } from '../en/table';

export const validation: Texts<'validation'> = {
  isRequired: '입력해 주세요',
  invalid: '다시 확인해 주세요',
  mustAgree: '계속하려면 동의해 주세요',
  email: 'name@example.com처럼 이메일 주소를 모두 입력해 주세요',
  name: '글자로 된 이름을 입력해 주세요',
  url: 'example.com처럼 웹 주소를 모두 입력해 주세요',
  number: '숫자를 입력해 주세요',
  minLength_one: '{{count}}자 이상 입력해 주세요',
  minLength_other: '{{count}}자 이상 입력해 주세요',
  maxLength_one: '{{count}}자 이하로 입력해 주세요',
  maxLength_other: '{{count}}자 이하로 입력해 주세요',
  minItems: '{{count}}개 이상 선택해 주세요',
  maxItems: '{{count}}개까지 선택할 수 있어요',
  minimum: '{{count}} 이상으로 입력해 주세요',
  maximum: '{{count}} 이하로 입력해 주세요',
  minAge: '만 {{count}}세 이상이어야 해요',
  maxAge: '태어난 해를 확인해 주세요',
  dateAfter: '‘{{date}}’ 이후의 날짜를 선택해 주세요',
};
