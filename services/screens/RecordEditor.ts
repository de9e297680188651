import type { Page } from '../../app/Screen';
import { back, currentPage } from '../../app/views';
import {
  bottomButton,
  confirm,
  html,
  navbar,
  oneAtATime,
  showError,
  showProblem,
  type TemplateResult,
  texts,
  when,
} from '../ui';
import { LoadedScreen } from './LoadedScreen';
import { RecordPost, type Writing } from './RecordPost';
import { readNow } from './readNow';

const t = texts('services', 'recordEditor');

interface Words {
  /** The titles of a new record, of one that is changed, and of one that is looked at. */
  add: string;
  edit: string;
  show?: string;
  save: string;
  saved: string;
  /** Absent where it isn't deleted here. */
  remove?: string;
}

/**
 * A record of the supplier that is looked at (`action` "view"), changed or added, and deleted where it is looked at. It
 * has an `id` unless it is new.
 */
export abstract class RecordEditor<Draft extends object> extends LoadedScreen<Draft> {
  private readonly unsaved = new RecordPost<Draft>();
  private isEditing = false;
  /** The user has tried to save: what is missing shows. */
  private isChecked = false;

  protected abstract words(): Words;
  /** What a new one begins with. */
  protected abstract begin(): Draft;
  /** A stored one: null when it is gone. */
  protected abstract fetch(): Promise<Draft | null | undefined>;
  protected abstract form(record: Draft): TemplateResult;
  /** Where it can be looked at, too. */
  protected shown?(record: Draft): TemplateResult;
  /** What is missing, or wrong. */
  protected abstract problem(record: Draft): string | undefined;
  protected abstract saving(record: Draft): Writing;
  protected deleting?(record: Draft): Writing;

  /** How the user is told what is missing. */
  protected readonly problemKind: 'error' | 'tips' = 'error';

  /** Whether one that is looked at can be changed and deleted. */
  protected get mayChange(): boolean {
    return true;
  }

  override pageInit(page: Page) {
    const { id, action } = page.query;
    const left = this.unsaved.open(id);
    this.isEditing = action !== 'view' || !!left;
    this.isChecked = false;
    super.pageInit(page, id ? undefined : { ...this.begin(), ...left });
  }

  protected read() {
    return this.unsaved.over(this.fetch());
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  /**
   * For the request that reads the record. Who may not see it, or looks for one that is gone, is led back, unless he has
   * changed something.
   */
  protected get refused() {
    const { page } = this;
    return (failure: { message?: string }) => {
      showError(failure);
      if (page === currentPage() && this.unsaved.isEmpty) void back();
    };
  }

  protected set(part: Partial<Draft>) {
    Object.assign(this.data!, part);
    this.unsaved.typed(part);
    this.update();
  }

  /** For a field that must be filled in. */
  protected get required() {
    return { required: true, isChecked: this.isChecked };
  }

  private save = oneAtATime(async () => {
    const { page, data } = this;
    this.isChecked = true;
    this.update();
    const problem = this.problem(data!);
    if (problem) {
      showProblem(problem, page.container, this.problemKind);
      return;
    }
    const isNew = !page.query.id;
    const record = isNew ? data : await readNow(this.read());
    if (record) await this.unsaved.send({ ...this.saving(record), isNew }, this.words().saved, page);
  });

  private remove = oneAtATime(async () => {
    const { page, data } = this;
    if (!(await confirm(t('确定要删除该项吗？')))) return;
    await this.unsaved.send(this.deleting!(data!), t('删除成功'), page);
  });

  protected edit = () => {
    this.isEditing = true;
    this.update();
  };

  view() {
    const { data: record, isEditing } = this;
    const { add, edit, show, save, remove } = this.words();
    const mayChange = record && !isEditing && this.mayChange;
    const editLink = () => html`<button class="navbar-link" @click=${this.edit}>${t('编辑')}</button>`;
    return html`
      ${navbar({
        title: isEditing ? (this.page.query.id ? edit : add) : (show ?? ''),
        right: html`${when(mayChange, editLink)}`,
      })}
      <div class="page-content">
        ${this.content((record) => (isEditing ? this.form(record) : this.shown!(record)))}
        ${when(
          mayChange && remove,
          () =>
            html`<div class="card"><button class="button danger wide" @click=${this.remove}>${remove}</button></div>`,
        )}
      </div>
      ${when(record && isEditing, () => bottomButton(save, this.save))}`;
  }
}
