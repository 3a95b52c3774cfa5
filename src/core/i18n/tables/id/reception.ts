import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: 'Kode verifikasi tidak masuk',
    supportEmailBody: 'Halo,\n\nSaya mencoba masuk, tetapi kode verifikasi tidak kunjung datang. Mohon bantuannya.',
  },
};
