/** Pages that don't come by a safe way have no devices at all. */
export async function hasBrowserCamera(): Promise<boolean> {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
  return devices.some(({ kind }) => kind === 'videoinput');
}
