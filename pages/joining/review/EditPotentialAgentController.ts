/*
 * Opens one application, lays the user's kept corrections over what the server says, and saves the
 * result or goes on to make a customer of it. Corrections pass through changed(), which records
 * them in the unsaved store under the application's id. Both reading and sending build the form
 * from a fetched applicant plus those corrections, so the store has to be open before either runs.
 * Saving leaves the page, while approving sends pending corrections first and then replaces the
 * page with the customer's.
 */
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
import type { Field } from '../../../records/defines';
import type { Applicant } from '../../../records/joinApplication';
import { addLicence, licencesCard } from '../../../services/business/licences';
import { dialCode } from '../../../services/business/phoneField';
import { readNow } from '../../../services/screens/readNow';
import { UnsavedChanges } from '../../../services/screens/UnsavedChanges';
import { html, navbar, oneAtATime, showError, texts, toast, when } from '../../../services/ui';
import { ApplicationScreen } from '../application/ApplicationScreen';
import { problemOf } from '../application/joinForm';
import { loadQuestions, type Questions } from '../application/joinRequests';
import { type Corrections, corrected, type Review, reviewed, reviewOf } from './review';

const t = texts('pages', 'editPotentialAgent');

interface Application extends Questions, Review {
  applicant: Applicant;
}

/** Lets the supplier's staff look through an application, correct it and make a customer of the applicant. */
class EditPotentialAgentController extends ApplicationScreen<Application> {
  protected override readonly isReview = true;
  private readonly unsaved = new UnsavedChanges<Corrections>(['values', 'defines']);

  /**
   * The rights and the kept corrections are settled before the base class takes over, because
   * read() lays this.unsaved.changes over the application and the rows and buttons depend on
   * readOnly.
   */
  override pageInit(page: Page) {
    this.isChecked = false;
    this.readOnly = !ownRights().potentialAgentEdit;
    this.unsaved.open(page.query.id);
    needCountries(() => this.update());
    super.pageInit(page);
  }

  /**
   * The removal of some other page leaves the store open, since this page's corrections are still
   * needed.
   */
  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  protected async read() {
    const [questions, applicant] = await Promise.all([
      loadQuestions(session.context?.alias ?? '', true),
      this.fetchApplicant(),
    ]);
    // Without the questions or without the applicant there is no form to build, so neither is
    // shown alone.
    if (!questions || !applicant) return undefined;
    return { ...questions, applicant, ...this.review(applicant, questions.fields) };
  }

  private fetchApplicant = () =>
    readUnmasked<Applicant>(format(router.HTTP_AGENT_GETPOTENTIALAGENTBYID, this.page.query.id));

  /** What the applicant has said, with what the user has corrected. */
  private review(applicant: Applicant, fields: Field[], corrections = this.unsaved.changes): Review {
    // The applicant's dial code is worked out first and put in place of the countryCode that came,
    // so the form starts from the derived one. The corrections come last and win over both.
    return corrected(reviewOf({ ...applicant, countryCode: dialCode(applicant) }, fields), corrections);
  }

  /**
   * Holds once read() has answered. Before that there is no data, and the assertion merely
   * silences the compiler.
   */
  protected get form() {
    return this.data!.form;
  }

  protected override changed(corrections: Corrections) {
    this.unsaved.typed(corrections);
    this.update();
  }

  /**
   * changed() records and redraws but doesn't touch the data, so the new list is put there first.
   * Otherwise the redraw would still show the old licences.
   */
  private readonly changeLicences = (licences: CompanyPicture[]) => {
    this.data!.licences = licences;
    this.changed({ licences });
  };

  private readonly addLicence = oneAtATime(async () => {
    // The application is remembered before the wait. If another one has taken its place by the
    // time the picture is there, the licence is dropped instead of landing in the wrong
    // application. The list is spread after the wait, so changes made to it meanwhile are kept.
    const { data } = this;
    const licence = await addLicence();
    if (licence && data && data === this.data) this.changeLicences([...data.licences, licence]);
  });

  /** Answers whether the server has it. */
  private async send(): Promise<boolean> {
    const { form, fields } = this.data!;
    if (!this.mayGo(problemOf({ form, lacksDefined: this.lacksDefined, isPhone }))) return false;
    // Picked up before the wait, because beforeRemove may close the store while the requests are
    // under way.
    const { changes } = this.unsaved;
    // The applicant is read again so that corrections are laid over the latest state. If a
    // colleague has changed the contact meanwhile and this user just the staff count, both changes
    // are in what is saved.
    const applicant = await readNow(this.fetchApplicant());
    if (!applicant) return false;
    const reply = await rest.postData({
      url: router.HTTP_AGENT_SAVEPOTENTIALAGENT,
      params: reviewed(applicant, this.review(applicant, fields, changes), fields, isMultilingual()),
      showPreloader: true,
      error: showError,
    });
    // An undefined reply counts as a failure, and both callers then stay on the page. An empty but
    // defined reply counts as saved.
    return reply !== undefined;
  }

  private readonly save = oneAtATime(async () => {
    // Remembered before the wait, so that leave() is told which page the tap belonged to even if
    // another has come to the front since.
    const { page } = this;
    if (!(await this.send())) return;
    toast(t('保存成功！'), 'success');
    await leave(page);
  });

  /** The customer is made from what the server knows, so corrections go there first. */
  private readonly approve = oneAtATime(async (applicant: Applicant) => {
    const { page } = this;
    // Without corrections nothing is sent, and the form isn't checked either, as the check is part
    // of send(). With corrections, a form with a problem or a failed save ends the approval here.
    if (!this.unsaved.isEmpty && !(await this.send())) return;
    // The user may have gone elsewhere during the save. Opening the customer now would replace a
    // page that has nothing to do with this application.
    if (page !== currentPage()) return;
    await open(`corpPages/customerDetail.html?id=${applicant.id}&type=review`, undefined, { replace: true });
  });

  view() {
    const applicant = this.data?.applicant;
    return html`
      ${navbar({ title: t('客户信息') })}
      <div class="page-content">${this.content((application) => this.rows(application))}</div>
      ${when(applicant, () => this.buttons(applicant!))}`;
  }

  private rows({ licences }: Application) {
    // A read-only screen gives the licence card no handlers, just the hint's absence and the
    // pictures themselves.
    const { readOnly, addLicence: add, changeLicences: changed } = this;
    return html`
      <section class="card">${this.contactRows()} ${this.definedRows(true)}</section>
      <section class="card">${this.companyRows()} ${this.definedRows(false)}</section>
      ${licencesCard(licences, readOnly ? undefined : { add, changed, hint: t('建议上传营业执照') })}`;
  }

  private buttons(applicant: Applicant) {
    // Approval needs three things: a page not opened with type=review, an application whose status
    // is empty or 0, and the right to approve. With status 1, for example, the button is gone.
    const mayApprove = this.page.query.type !== 'review' && !applicant.status && ownRights().potentialAgentApproved;
    // Someone who may approve but not edit still gets the bar, with the approve button alone. The
    // bar disappears when neither action is open to him.
    if (this.readOnly && !mayApprove) return html``;
    return html`
      <footer class="bottom-bar">
        ${when(
          !this.readOnly,
          () => html`
            <button class="button wide ${mayApprove ? 'soft' : ''}" @click=${this.save}>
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
