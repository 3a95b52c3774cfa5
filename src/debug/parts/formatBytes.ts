const UNITS = ['B', 'KB', 'MB', 'GB'];

export function formatBytes(bytes: number, digits = 2): string {
  if (bytes <= 0) return '0 B';
  const step = Math.min(UNITS.length - 1, Math.floor(Math.log2(bytes) / 10));
  return `${(bytes / 1024 ** step).toFixed(digits)} ${UNITS[step]}`;
}
