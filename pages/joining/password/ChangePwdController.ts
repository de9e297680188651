/*
 * Shows a form for the current and the new password, sends the change to the server and logs the
 * user out here once it is done. The three inputs share one callback that redraws the page. Saving
 * first looks for a problem in what was typed, then applies the rule for passwords, then writes.
 * An answer that gets lost is remembered until the page is set up again, because it changes how a
 * later refusal is explained.
 */
import { logOutHere } from '../../../app/login/login';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { isLoggedIn, session } from '../../../app/session';
import { dialog, html, navbar, oneAtATime, showError, texts, toast } from '../../../services/ui';
import { mayHold } from './mayHold';
import { PasswordInput } from './PasswordInput';
import { passwordRule, plainPassword } from './passwordRule';

const t = texts('pages', 'changePwd');

/** Replaces the user's password. He logs in again with the new one. */
export class ChangePwdController extends Screen {
  private current!: PasswordInput;
  private next!: PasswordInput;
  private repeated!: PasswordInput;
  private problem = '';
  /** An answer got lost: the new password may hold. */
  private mayBeSet = false;

  pageInit() {
    const changed = () => this.update();
    this.current = new PasswordInput(changed);
    this.next = new PasswordInput(changed, plainPassword);
    this.repeated = new PasswordInput(changed, plainPassword);
    this.problem = '';
    this.mayBeSet = false;
  }

  /**
   * Gives the first problem from top to bottom, or an empty string when there is none. Only the
   * current password has its length checked here, so 'abc12' with 5 characters is stopped; the
   * rule for the new one is applied by save.
   */
  private findProblem(): string {
    const [current, next, repeated] = [this.current.text, this.next.text, this.repeated.text];
    if (!current) return t('请输入原密码');
    if (current.length < 6) return t('原密码长度至少6位');
    if (!next) return t('请输入新密码');
    if (!repeated) return t('请再次输入新密码');
    return next === repeated ? '' : t('两次密码输入不一致！');
  }

  private readonly save = oneAtATime(async () => {
    // Kept in a field and drawn at once, so that an earlier message disappears as soon as the form
    // is in order.
    this.problem = this.findProblem();
    this.update();
    if (this.problem) return;
    const newPassword = this.next.text;
    if (!passwordRule().allows(newPassword)) {
      toast(t('请输入符合规则的新密码'), 'tips');
      return;
    }
    const { outcome, refusal } = await rest.write({
      url: router.HTTP_AGENT_CHANGEPASSWORD,
      // Not `session.userId`: who orders for a customer has that of the customer there.
      params: { oldPassword: this.current.text, newPassword, userId: session.context?.userId },
      showPreloader: true,
    });
    // The server may have ended his login, since the new password holds, before its answer came.
    const isInDoubt = outcome === 'refused' ? this.mayBeSet : !isLoggedIn();
    if (outcome === 'done') {
      logOutHere();
      toast(t('修改密码成功'), 'success');
    } else if (isInDoubt) await this.explain(refusal?.message);
    else if (refusal) showError(refusal);
    // Outlasts later attempts: after one 'unsure' outcome, a 'refused' one goes to explain instead
    // of showError until pageInit clears this.
    this.mayBeSet ||= outcome === 'unsure';
  });

  /** The old password may be refused since the new one holds. */
  private async explain(problem?: string) {
    const buttons = [{ text: t('去登录'), value: true, strong: true }];
    const isWished = await dialog({ ...mayHold(problem), closable: true, buttons });
    // The login may have ended already, which is one of the reasons for coming here; then there is
    // nothing left to log out from.
    if (isWished && isLoggedIn()) logOutHere();
  }

  view() {
    const { current, next, repeated } = this;
    const isFilled = [current, next, repeated].every(({ text }) => text);
    return html`
      ${navbar({ title: t('修改密码') })}
      <div class="page-content">
        <section class="card">
          ${current.field({ label: t('当前密码'), name: 'oldPwd', placeholder: t('请输入当前密码'), isNew: false })}
          ${next.field({ label: t('新密码'), name: 'newPwd', placeholder: t('请输入新密码'), isNew: true })}
          ${repeated.field({ label: t('确认新密码'), name: 'renewPwd', placeholder: t('请再次输入新密码'), isNew: true })}
        </section>
        <p class="form-note">${passwordRule().tip}</p>
        <p class="form-problem" role="alert">${this.problem}</p>
        <div class="form-button">
          <button class="button wide" ?disabled=${!isFilled} @click=${this.save}>${t('保存')}</button>
        </div>
      </div>`;
  }
}
publish({ ChangePwdController });
