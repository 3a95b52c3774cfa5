import { redactUrl } from './redact';

it.each(['https://one.example/?token=abc', 'https://one.example/??token=abc', 'https://one.example/?a=1&token=abc#b'])(
  'keeps the secret of %s out of the log',
  (url) => {
    expect(redactUrl(url)).not.toContain('abc');
  },
);
