import { getText } from '@/core/util/objects';
import type { VerbDescriptor } from '../../command/tables/verbTable';

const code = 'VALIDATION_ERROR';

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'open',
    description: 'Open a URL by uriMode (web: in-app WebView, native: native browser, browser: system browser)',
    checks: [
      { field: 'param', message: 'param is required for open', code, holds: ({ param }) => param },
      {
        field: 'param',
        message: 'uri is required',
        code,
        holds: ({ param }) => getText(param, 'uri') || getText(param, 'url'),
      },
    ],
    fields: [{ name: 'param', type: 'object', label: 'URL parameters (uri, uriMode)', required: true }],
  },
];
