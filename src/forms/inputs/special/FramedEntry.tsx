/** A text entry in its frame: both are locked together, and what stands beside the text follows its look. */
import { InputLayout, type InputLayoutProps } from '@/forms/inputs/kit/InputLayout';
import { AdaptiveTextInput, type AdaptiveTextInputProps } from '@/shared/ui/primitives/AdaptiveTextInput';
import { entryStyle } from './entryStyle';

interface FramedEntryProps extends Omit<AdaptiveTextInputProps, 'editable' | 'readOnly' | 'style'> {
  readonly frame: Omit<InputLayoutProps, 'children' | 'inputTextStyle'>;
}

export function FramedEntry({ frame, ...entry }: FramedEntryProps) {
  const { editable = true, readOnly = false, styles: parts } = frame;
  return (
    <InputLayout {...frame} inputTextStyle={parts?.inputText}>
      <AdaptiveTextInput autoCorrect={false} {...entry} editable={editable && !readOnly} style={entryStyle(parts)} />
    </InputLayout>
  );
}
