import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: 'Daftar masuk dahulu',
    message: 'Sila imbas kod QR untuk mendaftar masuk dahulu.',
  },
  cardFound: {
    title: 'Kad ditemui',
    message: 'Kad anda telah dikembalikan ke dompet.',
  },
  cardHeld: {
    title: 'Kad sudah ditambah',
    message: 'Kad ini sudah ada dalam dompet anda.',
  },
  cardRefused: 'Kad tidak dapat ditambah',
  inYourName: {
    code: 'Benarkan kod ini bertindak bagi pihak anda?',
    link: 'Benarkan pautan ini bertindak bagi pihak anda?',
    page: 'Benarkan halaman ini bertindak bagi pihak anda?',
    read: 'Ia mahu membaca data anda di {{name}}. Setuju hanya jika anda mempercayai sumbernya.',
    change: 'Ia mahu mengubah sesuatu di {{name}}. Setuju hanya jika anda mempercayai sumbernya.',
    trust: 'Setuju hanya jika anda mempercayai sumbernya.',
    prompt: 'Sahkan bahawa ini anda',
  },
  notByCodes: {
    title: 'Kod dan pautan tidak boleh melakukan ini',
    message: 'Orvik hanya melakukannya apabila anda sendiri memintanya.',
  },
  toBeScanned: {
    title: 'Imbas kod ini dengan Orvik',
    message: 'Kod ini hanya berfungsi semasa anda berada di hadapannya.',
  },
  notYet: {
    title: 'Belum tersedia',
    message: 'Orvik belum boleh melakukan ini. Ia akan hadir dalam kemas kini.',
  },
  notFromOutside: {
    title: 'Tidak dapat dibuka',
    message: 'Kod, pautan dan halaman jenama tidak boleh membuka bahagian Orvik ini.',
  },
  failures: {
    input: 'Sila semak maklumat anda dan cuba lagi',
    context: 'Maklumat yang diperlukan tidak dapat dimuatkan. Sila cuba lagi.',
    rule: 'Tindakan ini tidak dibenarkan buat masa ini',
    permission: 'Anda tiada kebenaran untuk melakukan tindakan ini',
    network: 'Sambungan rangkaian gagal. Semak sambungan anda dan cuba lagi.',
    system: 'Ralat sistem berlaku. Sila cuba lagi nanti.',
  },
};
