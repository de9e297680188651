import { switchAccent } from '../../../app/login/otherLogins';
import { publish } from '../../../app/pageLoader';
import type { Page } from '../../../app/Screen';
import { rememberLogin } from '../../../app/session';
import { shownField, texts, toast } from '../../../services/ui';
import { ProofScreen } from './ProofScreen';
import { type Address, proveAddress } from './proofRequests';

const t = texts('pages', 'validateInfo');

/** The user reads that he is about to be somebody else. */
const PAUSE = 3000;

/** Lets a user change to another account of his once he has shown that its number or e-mail address is his. */
export class ValidateInfoController extends ProofScreen {
  protected override sendText = t('获取校验码');
  /** Where he has shown it. */
  private proven?: Page;

  pageInit() {
    this.start();
  }

  protected get address(): Address {
    const { type, email = '', mobile = '' } = this.page.query;
    return String(type) === '2' ? { kind: 'email', value: email } : { kind: 'phone', value: mobile };
  }

  protected get title() {
    return this.address.kind === 'email' ? t('验证邮箱') : t('验证手机号码');
  }

  protected get buttonText() {
    return t('立即验证');
  }

  protected addressProblem() {
    return '';
  }

  protected addressField() {
    const { kind, value } = this.address;
    return shownField(kind === 'email' ? t('邮箱') : t('手机号码'), value);
  }

  protected async go() {
    const { page } = this;
    const isSameLogin = rememberLogin();
    if (this.proven !== page) {
      if (!(await proveAddress(this.address, this.code.text))) return;
      this.proven = page;
      toast(t('验证成功！3秒后切换账户！'), 'success');
      await new Promise((resolve) => setTimeout(resolve, PAUSE));
    }
    if (isSameLogin()) await switchAccent(page.query.userId);
  }
}
publish({ ValidateInfoController });
