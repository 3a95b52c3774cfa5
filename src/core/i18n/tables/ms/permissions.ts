import type { Texts } from '../en/table';

export const permissions: Texts<'permissions'> = {
  allow: 'Benarkan akses kepada {{feature}}',
  allowAccess:
    'Orvik memerlukan akses kepada {{feature}} untuk ini. Anda boleh menukarnya pada bila-bila masa dalam Tetapan.',
  titleTemplate: 'Akses kepada {{feature}}',
  required: 'Benarkan akses kepada {{feature}} untuk meneruskan.',
  blocked: {
    title: 'Akses kepada {{feature}} dimatikan',
    message: 'Anda boleh membenarkan akses kepada {{feature}} dalam Tetapan.',
  },
  openSettings: 'Buka Tetapan',
  generalRequiredMessage: 'Orvik memerlukan kebenaran anda untuk ini. Anda boleh membenarkannya dalam Tetapan.',
  locationBenefitMessage: 'Lihat kedai berdekatan dan jaraknya.',
  cameraScanMessage: 'Orvik menggunakan kamera untuk mengimbas kad dan kod.',
  features: {
    camera: 'kamera',
    photos: 'foto anda',
    contacts: 'kenalan anda',
    calendar: 'kalendar anda',
    location: 'lokasi anda',
    biometrics: 'cap jari atau pengecaman wajah',
    notifications: 'pemberitahuan',
    backgroundfetch: 'kemas kini latar belakang',
    cellulardata: 'data mudah alih',
    bluetooth: 'Bluetooth',
    nfc: 'NFC',
  },
  descriptions: {
    camera: 'Gunakan kamera untuk mengimbas kad dan kod serta mengambil gambar.',
    photos: 'Pilih gambar untuk profil dan kad anda.',
    contacts: 'Kongsi kad dan tawaran dengan orang yang anda kenal.',
    calendar: 'Tambah tiket dan peringatan ke kalendar anda.',
    location: 'Cari kedai berdekatan dan daftar masuk apabila tiba.',
    biometrics: 'Sahkan pembayaran dan log masuk dengan sentuhan atau wajah.',
    notifications: 'Terima maklumat tawaran baharu, ganjaran dan pesanan anda tepat pada masanya.',
    backgroundfetch: 'Pastikan kad dan tawaran anda sentiasa terkini.',
    cellulardata: 'Gunakan Orvik apabila tiada Wi-Fi.',
    bluetooth: 'Sambung ke peranti di kedai.',
    nfc: 'Dekatkan telefon pada tag untuk daftar masuk atau membayar.',
  },
};
