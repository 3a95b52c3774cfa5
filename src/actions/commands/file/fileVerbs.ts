import type { VerbDescriptor, VerbTable } from '../../command/tables/verbTable';

const code = 'MISSING_PARAM';
const ENCODING = { name: 'encoding', type: 'select', label: 'Encoding', options: ['utf8', 'base64'] } as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'share',
    description: 'Share content using system share sheet',
    checks: [
      {
        field: 'data.fileName',
        message: 'fileName is required for share action',
        code,
        holds: ({ fileName }) => fileName,
      },
      {
        field: 'data',
        message: 'Either contents or url must be provided for share action',
        code,
        holds: ({ contents, url }) => contents || url,
      },
    ],
    fields: [
      { name: 'fileName', type: 'text', label: 'File Name', required: true },
      { name: 'contents', type: 'text', label: 'File Contents' },
      { name: 'url', type: 'text', label: 'URL to Share' },
      { name: 'path', type: 'text', label: 'Custom Path' },
      ENCODING,
    ],
  },
  {
    action: 'download',
    description: 'Download files from URL to temporary directory',
    checks: [
      { field: 'data.url', message: 'url is required for download action', code, holds: ({ url }) => url },
      {
        field: 'data.url',
        message: 'url must be a valid HTTP/HTTPS URL',
        code: 'INVALID_PARAM',
        holds: ({ url }) => typeof url !== 'string' || /^https?:\/\//.test(url),
      },
    ],
    fields: [
      { name: 'url', type: 'text', label: 'Download URL', required: true },
      { name: 'path', type: 'text', label: 'Custom Download Path' },
    ],
  },
  {
    action: 'write',
    description: 'Write content to file in app storage',
    checks: [
      {
        field: 'data.fileName',
        message: 'fileName is required for write action',
        code,
        holds: ({ fileName }) => fileName,
      },
      {
        field: 'data.contents',
        message: 'contents is required for write action',
        code,
        holds: ({ contents }) => contents,
      },
    ],
    fields: [
      { name: 'fileName', type: 'text', label: 'File Name', required: true },
      { name: 'contents', type: 'text', label: 'File Contents', required: true },
      { name: 'path', type: 'text', label: 'Custom Path' },
      ENCODING,
    ],
  },
];

export const unsupported: VerbTable['unsupported'] = { message: 'Unsupported file action', code: 'UNSUPPORTED_ACTION' };
