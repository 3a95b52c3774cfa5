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
    trust: 'Setuju hanya jika anda mempercayai sumbernya.',
    prompt: 'Sahkan bahawa ini anda',
  },
  questions: {
    there: {
      title: 'Adakah anda berada di {{place}}?',
      message: '{{brand}} akan dimaklumkan.',
      spot: 'Pesanan anda dihantar ke “{{spot}}”.',
    },
    shift: {
      begin: 'Mulakan syif anda di {{place}}?',
      end: 'Tamatkan syif anda di {{place}}?',
      message: '{{brand}} mencatat masanya.',
    },
    order: {
      title: 'Masukkan pesanan ke dalam beg anda?',
      message: '{{brand}} menentukan isinya. Anda belum membayar apa-apa.',
    },
    offer: {
      title: 'Gunakan “{{offer}}” sekarang?',
      message: 'Ia dikira telah digunakan di {{brand}} dan tidak boleh dibatalkan.',
    },
    act: {
      code: 'Benarkan kod ini bertindak untuk anda di {{brand}}?',
      link: 'Benarkan pautan ini bertindak untuk anda di {{brand}}?',
      notification: 'Benarkan pemberitahuan ini bertindak untuk anda di {{brand}}?',
      page: 'Benarkan halaman ini bertindak untuk anda di {{brand}}?',
      message: 'Satu permintaan dihantar ke {{host}} atas nama anda. Orvik tidak tahu apa akibatnya.',
    },
    leave: {
      title: 'Keluar dari Orvik?',
      code: 'Kod ini membuka aplikasi lain: {{address}}',
      link: 'Pautan ini membuka aplikasi lain: {{address}}',
      notification: 'Pemberitahuan ini membuka aplikasi lain: {{address}}',
      page: 'Halaman ini membuka aplikasi lain: {{address}}',
    },
    copy: 'Salin teks ini?',
    give: 'Berikan apa yang anda salin kepada {{brand}}?',
    calendar: 'Tambah “{{title}}” pada kalendar anda?',
    tag: {
      write: { title: 'Tulis pada tag ini?', message: '“{{text}}” menggantikan kandungannya.' },
      lock: {
        title: 'Kunci tag ini?',
        message: 'Hanya {{brand}} tahu kata laluannya. Tanpanya, tiada sesiapa dapat mengubah tag ini lagi.',
      },
      unlock: { title: 'Buka kunci tag ini?', message: 'Selepas itu sesiapa sahaja boleh mengubahnya.' },
    },
    quote: '“{{text}}”',
  },
  saidBy: {
    code: 'Ini kata sebuah kod, bukan Orvik',
    link: 'Ini kata sebuah pautan, bukan Orvik',
    notification: 'Ini kata sebuah pemberitahuan, bukan Orvik',
    page: 'Ini kata sebuah halaman web, bukan Orvik',
  },
  unknownPage: 'Sebuah halaman web',
  identify: '{{brand}} mahu memastikan bahawa ini anda',
  notByCodes: {
    title: 'Kod dan pautan tidak boleh melakukan ini',
    message: 'Orvik hanya melakukannya apabila anda sendiri memintanya.',
  },
  notByNotifications: 'Pemberitahuan tidak boleh melakukan ini',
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
    message: 'Sila buka bahagian Orvik ini sendiri dalam aplikasi.',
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
