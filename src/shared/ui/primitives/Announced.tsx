/**
 * What people hear who don't see it come up or change. Browsers and Android watch a live region for that, iPhones hear
 * none and are told the words. Whoever made the region alone would leave one of them out, so lint refuses it elsewhere.
 */
import { View, type ViewProps } from 'react-native';
import { useSpoken } from '@/platform/spoken';
import { OrvikText, type OrvikTextProps } from './OrvikText';

interface News {
  /** It stands there from the start, so that only what changes is news. */
  readonly onlyChanges?: boolean;
}

interface AnnouncedProps extends ViewProps, News {
  /** What the content says; nothing as long as there is none. */
  readonly words: string | null | undefined | false;
}

export function Announced({ words, onlyChanges, ...view }: AnnouncedProps) {
  useSpoken(words, onlyChanges);
  return <View role="status" accessibilityLiveRegion="polite" {...view} />;
}

interface AnnouncedTextProps extends Omit<OrvikTextProps, 'children'>, News {
  readonly children: string | null | undefined;
}

export function AnnouncedText({ onlyChanges, children, ...text }: AnnouncedTextProps) {
  useSpoken(children, onlyChanges);
  return (
    <OrvikText {...text} accessibilityLiveRegion="polite">
      {children}
    </OrvikText>
  );
}
