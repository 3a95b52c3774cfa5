import type { InputProps, InputRules } from './contract';

/** Parts what a value is judged by from everything else that an input is given. */
export function rulesOf<Props extends InputProps>(
  props: Props,
): { readonly rules: InputRules; readonly rest: Omit<Props, keyof InputRules> } {
  const {
    type,
    name,
    required,
    minLength,
    maxLength,
    min,
    max,
    pattern,
    schema,
    softValidators,
    validate,
    inputConfigs,
    ...rest
  } = props;
  return {
    rules: {
      type,
      name,
      required,
      minLength,
      maxLength,
      min,
      max,
      pattern,
      schema,
      softValidators,
      validate,
      inputConfigs,
    },
    rest,
  };
}
