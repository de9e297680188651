/** Patterns for what users type and scan. The global ones are for `replace`, not for `test`. */
export const regs = {
  /** A mainland mobile number. */
  phone: /^1[3-9]\d{9}$/,
  /** Only the beginning of the text is tested. */
  email: /^[\w.-]+@[\w-]+(?:\.[\w-])+/,
  /** A whole number without a leading zero. */
  signlessInt: /^(?:\d|[1-9]\d+)$/,
  /** A web address anywhere in the text. */
  url: /https?:\/\/[-\w+&@#/%?=~|!:,.;]+[-\w+&@#/%=~|]/,
  /** A landline number, its area code and extension optional, or a mobile number. */
  telePhone: /^(?:(?:0\d{2,3}-?)?(?:[2-9]\d{6,7})+(?:-\d{1,4})?|(?:13\d|15[036-9]|18[89])\d{8})$/,
  taxNo: /^[A-Za-z\d]{15,20}$/,
  /** An amount in round brackets, half or full width; the first group is the amount. */
  brackets: /[(（]\s*(\d+(?:\.\d+)?)\s*[)）]/,
  password: {
    LOW: /^.{6,20}$/,
    /** Of more than one kind of characters. The length is tested apart. */
    MEDIUM: /^(?!\d+$)(?![A-Za-z]+$)(?![~!@#$%^&*?]+$)[\w~!@#$%^&*?]/,
    /** With a letter, a digit and a sign. */
    HIGH: /^(?=.*[A-Za-z])(?=.*\d)(?=.*[~!@#$%^&*()_+`\-={}:";'<>?,./]).{8,20}$/,
    CHINA: /[\u4E00-\u9FA5\uFE30-\uFFA0]/g,
    CHINACHAT: /[。？！，、；：“”‘’（）《》〈〉【】『』「」﹃﹄〔〕…—～﹏￥]/g,
  },
};

/** The address in a text, up to the first blank. */
export function linkIn(text: string): URL | undefined {
  const start = text.search(regs.url);
  try {
    return start < 0 ? undefined : new URL(text.slice(start).split(/\s/)[0]!);
  } catch {
    return undefined;
  }
}
