import {
  extractFilenameFromUrl,
  getFileExtension,
  getFileTypeDescription,
  getFileTypeIcon,
  getMimeTypeFromExtension,
} from './fileTypes';

it.each([
  ['.JPG', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['7z', 'application/x-7z-compressed'],
  ['seven_z', 'application/octet-stream'],
  ['exe', 'application/octet-stream'],
  ['', 'application/octet-stream'],
])('knows the type of the extension %p', (extension, type) => {
  expect(getMimeTypeFromExtension(extension)).toBe(type);
});

it.each([
  ['https://a.example/b/photo.PNG?x=1.2#top', 'photo.PNG', 'png'],
  ['/tmp/archive.tar.gz', 'archive.tar.gz', 'gz'],
  ['https://a.example/b/#c?d', 'https://a.example/b/#c?d', 'example/b/#c?d'],
  ['readme', 'readme', ''],
  ['', '', ''],
])('finds name and extension of %p', (path, name, extension) => {
  expect(extractFilenameFromUrl(path)).toBe(name);
  expect(getFileExtension(path)).toBe(extension);
});

it.each([
  ['xlsx', undefined, 'Spreadsheet', 'description'],
  ['docx', undefined, 'Word Document', 'description'],
  ['pptx', 'a.pdf', 'Presentation', 'description'],
  ['txt', 'a.json', 'Text File', 'text_snippet'],
  ['exe', 'a.ZIP', 'Archive', 'folder_zip'],
  ['exe', 'a.png', 'File', 'file_png'],
  ['exe', undefined, 'File', 'insert_drive_file'],
])('names a file of type %s called %p', (extension, fileName, label, icon) => {
  const type = getMimeTypeFromExtension(extension);
  expect(getFileTypeDescription(type, fileName)).toBe(label);
  expect(getFileTypeIcon(type, fileName)).toEqual({ name: icon, type: 'material' });
});
