/** Whether an account number has a length that banks use. */
export const isAccountLength = (number = ''): boolean => number.length >= 9 && number.length <= 25;
