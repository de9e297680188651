import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { changeUser, session } from '../../../app/session';
import { leave } from '../../../app/views';
import type { LoginContext } from '../../../records/session';
import { busy, texts, toast } from '../../../services/ui';
import { ProofScreen } from './ProofScreen';
import { type Address, proveAddress } from './proofRequests';

const t = texts('pages', 'changeAddressScreen');

type Typed = Omit<Address, 'kind'>;

/** Verifies the user's own number or e-mail address. One that has been verified gives way to another. */
export abstract class ChangeAddressScreen extends ProofScreen {
  protected abstract readonly kind: Address['kind'];
  protected typed: Typed = { value: '' };
  /** The present one is verified: who wants another has to show first that this one is his. */
  protected isVerified = false;
  /** A new one is asked for. */
  private isReplacing = false;
  /** The answer to the last try got lost. */
  private mayBeKept = false;
  /** The new one that this user has not saved yet. It outlasts the end of his login. */
  private unsaved?: { userId: typeof session.userId; typed: Typed };

  /** Told once the present one has been shown to be the user's. */
  protected abstract get mayChange(): string;
  /** The new one, as the user's record holds it. */
  protected abstract recordOf(address: Address): Partial<LoginContext>;

  protected begin(present: Typed, isVerified: boolean) {
    this.start();
    this.typed = present;
    this.isVerified = isVerified;
    this.isReplacing = false;
    this.mayBeKept = false;
  }

  protected get address(): Address {
    return { kind: this.kind, ...this.typed };
  }

  protected get buttonText(): string {
    if (this.isVerified) return t('下一步');
    return this.isReplacing ? t('保存') : t('立即验证');
  }

  protected type(typed: Typed) {
    this.typed = typed;
    if (this.isReplacing) this.unsaved = { userId: session.userId, typed };
    this.update();
  }

  protected async go() {
    const { page, address } = this;
    const isKept = this.mayBeKept && (await this.isKept(address));
    this.mayBeKept = !this.isVerified;
    const refused = () => {
      this.mayBeKept = false;
    };
    if (!isKept && !(await proveAddress(address, this.code.text, refused))) return;
    if (this.isVerified) {
      if (page === this.page) this.askForNew();
      return;
    }
    changeUser(this.recordOf(address));
    this.unsaved = undefined;
    toast(t('保存成功'), 'success');
    await leave(page);
  }

  /** Whether the server has taken a new one though its answer got lost. A code is good for once. */
  private async isKept({ kind, value }: Address): Promise<boolean> {
    const reply = await busy(rest.getJSON<LoginContext | null>({ url: router.HTTP_AGENT_GETUSERINFO }));
    const { mobile, mobileValid, email, emailValid } = reply?.data ?? {};
    return kind === 'phone' ? !!mobileValid && mobile === value : !!emailValid && email === value;
  }

  private askForNew() {
    const { unsaved } = this;
    this.isVerified = false;
    this.isReplacing = true;
    this.typed = unsaved?.userId === session.userId ? unsaved.typed : { ...this.typed, value: '' };
    this.code.reset();
    this.captcha.renew();
    toast(this.mayChange, 'success');
  }
}
