/** The five digits that prove a number. */
import { isValidCodeFormat } from './digits';

const [LEAST, COUNT] = [10_000, 90_000];

/** Never begins with a zero, which some read out and others don't. */
export const generateVerificationCode = (): string => String(LEAST + Math.floor(Math.random() * COUNT));

const TEST_CODES: Readonly<Partial<Record<string, string>>> = { success: '11111', failure: '22222', expired: '33333' };

/** For stand-ins that play a server: the same code for the same outcome. */
export const generateTestCode = (outcome: string): string => TEST_CODES[outcome] ?? generateVerificationCode();

export const VerificationCodeGenerator = {
  generate: generateVerificationCode,
  generateTestCode,
  isValidFormat: isValidCodeFormat,
};
