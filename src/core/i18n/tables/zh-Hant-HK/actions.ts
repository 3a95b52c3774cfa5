import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: '請先報到',
    message: '請先掃描 QR code 報到。',
  },
  cardFound: {
    title: '搵到張卡',
    message: '你張卡已經返返嚟卡包。',
  },
  cardHeld: {
    title: '已經加咗呢張卡',
    message: '你個卡包已經有呢張卡。',
  },
  cardRefused: '加唔到呢張卡',
  notYet: {
    title: '暫時未有',
    message: 'Orvik 暫時未做到呢樣嘢，之後更新就會有。',
  },
};
