import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: 'Check-in dulu, ya',
    message: 'Pindai kode QR untuk check-in terlebih dahulu.',
  },
  cardFound: {
    title: 'Kartu ditemukan',
    message: 'Kartu Anda sudah kembali ke dompet.',
  },
  cardHeld: {
    title: 'Kartu sudah ada',
    message: 'Kartu ini sudah ada di dompet Anda.',
  },
  cardRefused: 'Kartu tidak bisa ditambahkan',
  inYourName: {
    trust: 'Setujui hanya jika Anda memercayai asalnya.',
    prompt: 'Konfirmasi bahwa ini Anda',
  },
  questions: {
    there: {
      title: 'Apakah Anda berada di {{place}}?',
      message: '{{brand}} akan mengetahuinya.',
      spot: 'Pesanan Anda diantar ke “{{spot}}”.',
    },
    shift: {
      begin: 'Mulai sif Anda di {{place}}?',
      end: 'Akhiri sif Anda di {{place}}?',
      message: '{{brand}} mencatat waktunya.',
    },
    order: {
      title: 'Masukkan pesanan ke tas belanja Anda?',
      message: '{{brand}} menentukan isinya. Anda belum membayar apa pun.',
    },
    offer: {
      title: 'Gunakan “{{offer}}” sekarang?',
      message: 'Ini tercatat sebagai terpakai di {{brand}} dan tidak bisa dibatalkan.',
    },
    act: {
      code: 'Izinkan kode ini bertindak untuk Anda di {{brand}}?',
      link: 'Izinkan tautan ini bertindak untuk Anda di {{brand}}?',
      notification: 'Izinkan notifikasi ini bertindak untuk Anda di {{brand}}?',
      page: 'Izinkan halaman ini bertindak untuk Anda di {{brand}}?',
      message: 'Sebuah permintaan dikirim ke {{host}} atas nama Anda. Orvik tidak tahu apa akibatnya.',
    },
    leave: {
      title: 'Tinggalkan Orvik?',
      code: 'Kode ini membuka aplikasi lain: {{address}}',
      link: 'Tautan ini membuka aplikasi lain: {{address}}',
      notification: 'Notifikasi ini membuka aplikasi lain: {{address}}',
      page: 'Halaman ini membuka aplikasi lain: {{address}}',
    },
    copy: 'Salin teks ini?',
    give: 'Berikan yang telah Anda salin kepada {{brand}}?',
    calendar: 'Tambahkan “{{title}}” ke kalender Anda?',
    tag: {
      write: { title: 'Tulis ke tag ini?', message: '“{{text}}” menggantikan isinya.' },
      lock: {
        title: 'Kunci tag ini?',
        message: 'Hanya {{brand}} yang tahu kata sandinya. Tanpa itu, tag tidak bisa diubah lagi oleh siapa pun.',
      },
      unlock: { title: 'Buka kunci tag ini?', message: 'Setelah itu siapa pun bisa mengubahnya.' },
    },
    quote: '“{{text}}”',
  },
  saidBy: {
    code: 'Ini kata sebuah kode, bukan Orvik',
    link: 'Ini kata sebuah tautan, bukan Orvik',
    notification: 'Ini kata sebuah notifikasi, bukan Orvik',
    page: 'Ini kata sebuah halaman web, bukan Orvik',
  },
  unknownPage: 'Sebuah halaman web',
  identify: '{{brand}} ingin memastikan bahwa ini Anda',
  notByCodes: {
    title: 'Kode dan tautan tidak bisa melakukan ini',
    message: 'Orvik hanya melakukannya kalau Anda sendiri yang memintanya.',
  },
  notByNotifications: 'Notifikasi tidak bisa melakukan ini',
  toBeScanned: {
    title: 'Pindai kode ini dengan Orvik',
    message: 'Kode ini hanya berfungsi saat Anda berada di depannya.',
  },
  notYet: {
    title: 'Belum tersedia',
    message: 'Orvik belum bisa melakukan ini. Fitur ini hadir lewat pembaruan.',
  },
  notFromOutside: {
    title: 'Tidak dapat dibuka',
    message: 'Silakan buka bagian Orvik ini sendiri di aplikasi.',
  },
  failures: {
    input: 'Periksa data yang Anda isi, lalu coba lagi',
    context: 'Informasi yang diperlukan tidak dapat dimuat. Silakan coba lagi.',
    rule: 'Tindakan ini belum bisa dilakukan saat ini',
    permission: 'Anda tidak memiliki izin untuk melakukan ini',
    network: 'Koneksi jaringan gagal. Periksa koneksi Anda, lalu coba lagi.',
    system: 'Terjadi kesalahan sistem. Coba lagi nanti.',
  },
};
