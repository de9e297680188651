import { isPhone, needCountries } from '../../../app/login/countries';
import { isMultilingual } from '../../../app/multilingual';
import { publish } from '../../../app/pageLoader';
import { readUnmasked } from '../../../app/readUnmasked';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Page } from '../../../app/Screen';
import { ownRights, session } from '../../../app/session';
import { currentPage, leave, open } from '../../../app/views';
import type { CompanyPicture } from '../../../records/companyPicture';
import type { Applicant } from '../../../records/joinApplication';
import { addLicence, licencesCard } from '../../../services/business/licences';
import { UnsavedForm } from '../../../services/business/UnsavedForm';
import { html, loadFailed, navbar, once, showError, skeletonRows, texts, toast, when } from '../../../services/ui';
import { ApplicationScreen } from '../application/ApplicationScreen';
import { problemOf } from '../application/joinForm';
import { loadQuestions } from '../application/joinRequests';
import { type Review, reviewed, reviewOf } from './review';

const t = texts('pages', 'editPotentialAgent');

/** Lets the supplier's staff look through an application, correct it and make a customer of the applicant. */
class EditPotentialAgentController extends ApplicationScreen {
  private applicant?: Applicant;
  private licences: CompanyPicture[] = [];
  private hasFailed = false;
  private isChanged = false;
  private readonly unsaved = new UnsavedForm<Review>();
  /** What the last login has left. */
  private begun?: Review;

  pageInit({ query }: Page) {
    this.applicant = undefined;
    this.isChecked = false;
    this.readOnly = !ownRights().potentialAgentEdit;
    this.begun = this.unsaved.open(query.id);
    this.isChanged = !!this.begun;
    needCountries(() => this.update());
    void this.load();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  private async load() {
    const { page } = this;
    this.hasFailed = false;
    this.update();
    const [questions, applicant] = await Promise.all([
      loadQuestions(session.context?.alias ?? '', { corpUser: true, isAgentOrder: false }),
      readUnmasked<Applicant>(format(router.HTTP_AGENT_GETPOTENTIALAGENTBYID, page.query.id)),
    ]);
    if (page !== this.page) return;
    if (questions && applicant) {
      this.applicant = applicant;
      this.options = questions.options;
      this.fields = questions.fields;
      const { form, licences } = this.begun ?? reviewOf(applicant, questions.fields);
      this.form = form;
      this.licences = licences;
    } else this.hasFailed = true;
    this.update();
  }

  protected override changed() {
    const { form, licences } = this;
    this.isChanged = true;
    this.unsaved.typed({ form, licences });
    this.update();
  }

  private readonly changeLicences = (licences: CompanyPicture[]) => {
    this.licences = licences;
    this.changed();
  };

  private readonly addLicence = once(async () => {
    const { page } = this;
    const licence = await addLicence();
    if (licence && page === this.page) this.changeLicences([...this.licences, licence]);
  });

  /** Answers whether the server has it. */
  private async send(applicant: Applicant): Promise<boolean> {
    const { form, fields, licences, lacksDefined } = this;
    if (!this.mayGo(problemOf({ form, lacksDefined, isPhone }))) return false;
    const reply = await rest.postData({
      url: router.HTTP_AGENT_SAVEPOTENTIALAGENT,
      params: reviewed(applicant, { form, licences }, fields, isMultilingual()),
      showPreloader: true,
      error: showError,
    });
    return reply !== undefined;
  }

  private readonly save = once(async (applicant: Applicant) => {
    const { page } = this;
    if (!(await this.send(applicant))) return;
    toast(t('保存成功！'), 'success');
    await leave(page);
  });

  /** The customer is made from what the server knows, so corrections go there first. */
  private readonly approve = once(async (applicant: Applicant) => {
    const { page } = this;
    if (this.isChanged && !(await this.send(applicant))) return;
    if (page !== currentPage()) return;
    await open(`corpPages/customerDetail.html?id=${applicant.id}&type=review`, undefined, { replace: true });
  });

  view() {
    const { applicant, hasFailed } = this;
    const content = () => (hasFailed ? loadFailed(() => this.load()) : skeletonRows());
    return html`
      ${navbar({ title: t('客户信息') })}
      <div class="page-content">${applicant ? this.rows() : content()}</div>
      ${when(applicant, () => this.buttons(applicant!))}`;
  }

  private rows() {
    const { licences, readOnly, addLicence: add, changeLicences: changed } = this;
    return html`
      <section class="card">${this.contactRows()} ${this.definedRows(true)}</section>
      <section class="card">${this.companyRows()} ${this.definedRows(false)}</section>
      ${licencesCard(licences, readOnly ? undefined : { add, changed, hint: t('建议上传营业执照') })}`;
  }

  private buttons(applicant: Applicant) {
    const mayApprove = this.page.query.type !== 'review' && !applicant.status && ownRights().potentialAgentApproved;
    if (this.readOnly && !mayApprove) return html``;
    return html`
      <footer class="bottom-bar">
        ${when(
          !this.readOnly,
          () => html`
            <button class="button wide ${mayApprove ? 'soft' : ''}" @click=${() => this.save(applicant)}>
              ${t('保存')}
            </button>`,
        )}
        ${when(
          mayApprove,
          () => html`<button class="button wide" @click=${() => this.approve(applicant)}>${t('核准')}</button>`,
        )}
      </footer>`;
  }
}
publish({ editPotentialAgentController: EditPotentialAgentController });
