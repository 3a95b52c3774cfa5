import { getMimeTypeFromExtension } from '@/core/files/fileTypes';
import { getFileTypeDescription, getFileTypeIcon } from './fileTypes';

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
