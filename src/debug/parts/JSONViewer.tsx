/** Any value as a card that opens to a tree or to its JSON, which can be copied, shared and, by its owner, deleted. */
import { createContext, memo, useContext, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { messageOf } from '@/core/errors/caught';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText, type OrvikTextProps } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { chooseAction, confirm, copyText, shareText, tell } from './acts';
import { MONOSPACE } from './frame';
import { extractTitleFromData, safeGetKeys, safeGetProperty, splitMatches, toJsonText } from './json';

export interface Finding {
  readonly field: string;
  readonly message: string;
}

interface JSONViewerProps<Data> {
  readonly data: Data;
  readonly title?: string;
  readonly defaultExpanded?: boolean;
  /** Marked wherever it stands in a value. */
  readonly searchTerm?: string;
  readonly findings?: readonly Finding[];
  readonly onDelete?: (data: Data) => unknown;
  /** Hands on the JSON in another form than as a file named by the title. */
  readonly onShare?: (text: string) => unknown;
}

const INDENT = 14;
/** Deeper ones start closed. */
const OPEN_LEVELS = 2;
const LINE = { fontSize: 13, lineHeight: 18 };
const INK = {
  light: { value: '#047857', key: '#2563eb', mark: '#b45309' },
  dark: { value: '#10b981', key: '#60a5fa', mark: '#fbbf24' },
};
const MATCH = { backgroundColor: '#FDE047', color: '#18181b', fontWeight: '800' } as const;

const SearchTerm = createContext('');
const useInk = () => INK[useTheme().mode];

export const JSONViewer = memo(function JSONViewer<Data>({
  data,
  title,
  defaultExpanded = false,
  searchTerm = '',
  findings = [],
  onDelete,
  onShare,
}: JSONViewerProps<Data>) {
  const { colors, spacing, size, borderRadius } = useTheme();
  const [isExpanded, setExpanded] = useState(defaultExpanded);
  const [isRaw, setRaw] = useState(false);
  const shownTitle = title || extractTitleFromData(data);

  const withText = (use: (text: string) => unknown) => () => {
    try {
      return use(toJsonText(data));
    } catch {
      return tell('Error', 'This has no JSON. It may contain itself.');
    }
  };
  const remove = async () => {
    if (await confirm('Confirm Delete', 'Are you sure you want to delete this data?', 'Delete')) await onDelete?.(data);
  };
  const offer = () =>
    void chooseAction(shownTitle, [
      { label: 'Copy', run: withText((text) => copyText(text, 'JSON data copied to clipboard')) },
      { label: 'Share', run: withText(onShare ?? ((text) => shareText(shownTitle.replace(/\W+/g, '_'), text))) },
      ...(onDelete ? [{ label: 'Delete', run: remove }] : []),
    ]);

  const faulty = findings.length > 0 ? colors.semantic.error : null;
  return (
    <View style={[styles.card, { borderRadius: borderRadius.md, backgroundColor: colors.background.elevated }]}>
      <View style={[styles.row, { paddingRight: spacing.md, gap: spacing.xs }]}>
        <Pressable
          accessibilityRole="button"
          aria-expanded={isExpanded}
          onPress={() => setExpanded(!isExpanded)}
          onLongPress={offer}
          style={[styles.row, styles.grow, { minHeight: size.minHeight, paddingLeft: spacing.lg, gap: spacing.sm }]}
        >
          <OrvikText size="caption2" color={faulty ? 'error' : 'tertiary'} aria-hidden>
            {isExpanded ? '▼' : '▶'}
          </OrvikText>
          <OrvikText
            size="body1"
            weight="600"
            color={faulty ? 'error' : 'emphasis'}
            numberOfLines={1}
            style={styles.grow}
          >
            {shownTitle}
          </OrvikText>
        </Pressable>
        {isExpanded ? (
          <>
            <SmallButton title={isRaw ? 'Tree' : 'Raw'} onPress={() => setRaw(!isRaw)} />
            <SmallButton title="Actions" onPress={offer} />
          </>
        ) : null}
      </View>
      {faulty ? <Findings findings={findings} /> : null}
      {isExpanded ? (
        <SearchTerm value={searchTerm}>
          <View style={{ padding: spacing.lg, paddingTop: spacing.xs }}>
            {isRaw ? <RawText data={data} /> : <JSONNode data={safeGetProperty({ data }, 'data')} level={0} isLast />}
          </View>
        </SearchTerm>
      ) : null}
    </View>
  );
}) as <Data>(props: JSONViewerProps<Data>) => React.JSX.Element;

const SmallButton = (props: { readonly title: string; readonly onPress: () => void }) => (
  <OrvikButton size="xs" variant="outline" color="secondary" {...props} />
);

function Findings({ findings }: { readonly findings: readonly Finding[] }) {
  const { colors, spacing } = useTheme();
  const text = findings.map(({ field, message }) => `${field}: ${message}`).join('\n');
  return (
    <View style={{ padding: spacing.lg, gap: spacing.sm, backgroundColor: colors.semantic.error.subtle }}>
      <View style={styles.row}>
        <OrvikText weight="600" style={styles.grow}>{`Issues Found (${findings.length}):`}</OrvikText>
        <SmallButton title="Copy" onPress={() => void copyText(text, 'Validation errors copied to clipboard')} />
      </View>
      <OrvikText size="caption2">{text}</OrvikText>
    </View>
  );
}

const Code = ({ style, ...rest }: OrvikTextProps) => (
  <OrvikText selectable fontFamily={MONOSPACE} style={[LINE, style]} {...rest} />
);

function HighlightedText({ children }: { readonly children: string }) {
  return splitMatches(children, useContext(SearchTerm)).map((piece, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a piece is its place in the text
    <OrvikText key={place} nested style={place % 2 ? MATCH : undefined}>
      {piece}
    </OrvikText>
  ));
}

function RawText({ data }: { readonly data: unknown }) {
  const ink = useInk();
  let text: string;
  try {
    text = toJsonText(data);
  } catch (cause) {
    text = `[Error: Cannot display raw JSON - ${messageOf(cause)}]`;
  }
  return (
    <Code color={ink.value}>
      <HighlightedText>{text}</HighlightedText>
    </Code>
  );
}

interface JSONNodeProps {
  readonly data: unknown;
  readonly keyName?: string;
  readonly level: number;
  readonly isLast: boolean;
}

function JSONNode(props: JSONNodeProps) {
  const { data, keyName, level, isLast } = props;
  const ink = useInk();
  if (typeof data === 'object' && data !== null) return <JSONBranch {...props} data={data} />;
  const quote = typeof data === 'string' ? '"' : '';
  return (
    <Code color={ink.value} style={{ marginLeft: level && INDENT }}>
      <Key name={keyName} />
      {quote}
      <HighlightedText>{String(data)}</HighlightedText>
      {quote}
      {isLast ? '' : ','}
    </Code>
  );
}

function JSONBranch({ data, keyName, level, isLast }: JSONNodeProps & { readonly data: object }) {
  const ink = useInk();
  const [isExpanded, setExpanded] = useState(level < OPEN_LEVELS);
  const isList = Array.isArray(data);
  const keys = isList ? [...data.keys()].map(String) : safeGetKeys(data);
  const [open, close, what] = isList ? ['[', ']', 'items'] : ['{', '}', 'keys'];
  const comma = isLast ? '' : ',';
  return (
    <View style={{ marginLeft: level && INDENT }}>
      <Pressable accessibilityRole="button" aria-expanded={isExpanded} onPress={() => setExpanded(!isExpanded)}>
        <Code selectable={false}>
          <Key name={keyName} />
          <OrvikText nested color={ink.mark}>
            {isExpanded ? '▼ ' : '▶ '}
          </OrvikText>
          {isExpanded ? open : `${open}${keys.length} ${what}${close}${comma}`}
        </Code>
      </Pressable>
      {isExpanded
        ? keys.map((key, place) => (
            <JSONNode
              key={key}
              keyName={key}
              data={safeGetProperty(data, key)}
              level={level + 1}
              isLast={place === keys.length - 1}
            />
          ))
        : null}
      {isExpanded ? <Code>{[close, comma]}</Code> : null}
    </View>
  );
}

function Key({ name }: { readonly name?: string }) {
  const ink = useInk();
  return name ? (
    <OrvikText nested color={ink.key} weight="600">
      {`${name}: `}
    </OrvikText>
  ) : null;
}

const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  row: { flexDirection: 'row', alignItems: 'center' },
  grow: { flex: 1 },
});
