import { texts } from './texts';

const t = texts('services', 'countdown');

interface Words {
  send: string;
  /** With the seconds that are left in its slot. */
  wait: string;
}

/** The link that sends a check code and then counts down until it may send another. */
export class CodeCountdown {
  /** Until another may be sent: a second more than the user is told, so that he reads the first number, too. */
  private left = 0;
  sending = false;
  private timer?: ReturnType<typeof setInterval>;

  constructor(
    private readonly seconds: number,
    private readonly changed: () => void,
    private readonly words: Partial<Words> = {},
  ) {}

  get text(): string {
    const { send = t('获取验证码'), wait } = this.words;
    if (this.left === 0) return send;
    const told = Math.min(this.left, this.seconds);
    return wait?.replace('{0}', String(told)) ?? t('{0}秒后获取', told);
  }

  get locked(): boolean {
    return this.sending || this.left > 0;
  }

  /** Sends once at a time; the countdown starts when `send` answers true. */
  async run(send: () => Promise<boolean>): Promise<void> {
    if (this.locked) return;
    this.sending = true;
    this.changed();
    try {
      if (await send()) this.start();
    } finally {
      this.sending = false;
      this.changed();
    }
  }

  stop(): void {
    clearInterval(this.timer);
    this.left = 0;
  }

  private start(): void {
    this.left = this.seconds + 1;
    const end = Date.now() + this.left * 1000;
    this.timer = setInterval(() => {
      // A page that sleeps counts nothing, and a clock that has been set back has far too much left.
      this.left = Math.max(0, Math.min(this.left - 1, Math.ceil((end - Date.now()) / 1000)));
      if (this.left === 0) clearInterval(this.timer);
      this.changed();
    }, 1000);
  }
}
