import { extractFilenameFromUrl, getFileExtension, getMimeTypeFromExtension, isVideoUrl } from './fileTypes';

it.each([
  ['.JPG', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['7z', 'application/x-7z-compressed'],
  ['exe', 'application/octet-stream'],
  ['', 'application/octet-stream'],
])('takes a file "%s" for %s', (extension, type) => {
  expect(getMimeTypeFromExtension(extension)).toBe(type);
});

it.each([
  { path: 'https://x.example/a/b.PNG?size=1/2#top', name: 'b.PNG', extension: 'png' },
  { path: '/tmp/archive.tar.gz', name: 'archive.tar.gz', extension: 'gz' },
  { path: 'https://x.example/a.b/', name: 'https://x.example/a.b/', extension: 'b/' },
  { path: 'notes', name: 'notes', extension: '' },
  { path: '', name: '', extension: '' },
])('finds the name "$name" and the extension "$extension" in "$path"', ({ path, name, extension }) => {
  expect(extractFilenameFromUrl(path)).toBe(name);
  expect(getFileExtension(path)).toBe(extension);
});

it('tells the link of a video by its extension, before a query at the latest', () => {
  const links = ['a/clip.MP4', 'a/live.m3u8?key=1', 'a/clip.mp4#t=1', 'a/mp4', 'a/clip.mp4.jpg'];
  expect(links.map(isVideoUrl)).toEqual([true, true, false, false, false]);
});
