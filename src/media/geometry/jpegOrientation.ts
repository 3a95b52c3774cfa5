/** How a photo lies in its file, from the first bytes of it. Whoever decodes pictures turns them without being told. */

const EXIF = [0x45, 0x78, 0x69, 0x66, 0, 0];
const ORIENTATION = 274;
const ENTRY_LENGTH = 12;

/** Within the first block of facts about the photo, which begins at `start`. */
function readExif(view: DataView, start: number): number | undefined {
  if (EXIF.some((byte, place) => view.getUint8(start + place) !== byte)) return undefined;
  const tiff = start + EXIF.length;
  const order = view.getUint16(tiff);
  if (order !== 0x4949 && order !== 0x4d4d) return undefined;
  const isLittle = order === 0x4949;
  const folder = tiff + view.getUint32(tiff + 4, isLittle);
  const count = view.getUint16(folder, isLittle);
  for (let entry = folder + 2; entry < folder + 2 + count * ENTRY_LENGTH; entry += ENTRY_LENGTH) {
    // A torn entry says nothing.
    view.getUint8(entry + ENTRY_LENGTH - 1);
    if (view.getUint16(entry, isLittle) !== ORIENTATION) continue;
    const orientation = view.getUint16(entry + 8, isLittle);
    return orientation >= 1 && orientation <= 8 ? orientation : undefined;
  }
  return undefined;
}

function findExif(view: DataView): number | undefined {
  if (view.getUint16(0) !== 0xffd8) return undefined;
  for (let place = 2; view.getUint8(place) === 0xff; place += 2 + view.getUint16(place + 2)) {
    const marker = view.getUint8(place + 1);
    if (marker === 0xe1) return readExif(view, place + 4);
    // What follows is the picture itself.
    if (marker === 0xda) return undefined;
  }
  return undefined;
}

/** 1 to 8, as cameras write it; nothing for a file that doesn't say. */
export function parseJpegOrientation(bytes: Uint8Array): number | undefined {
  try {
    return findExif(new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength));
  } catch {
    // The bytes end before the orientation.
    return undefined;
  }
}
