import { orderingFor } from '../../app/session';
import { sortDefault } from '../../records/sortDefault';
import {
  bottomButton,
  chosenMark,
  empty,
  html,
  labelledTick,
  navbar,
  repeat,
  searchBar,
  type TemplateResult,
  texts,
  when,
} from '../ui';
import { LoadedScreen } from './LoadedScreen';

const t = texts('services', 'keptRecordsScreen');

interface Words {
  title: string;
  /** Begins a new one. */
  add: string;
  icon: TemplateResult;
  none: string;
  notFound: string;
}

interface Row {
  text: TemplateResult;
  isMarked: boolean;
  /** A tap on it. Without one it only stands there. */
  choose?: () => void;
}

/**
 * The list of what a customer keeps several of, such as addresses, with one of them as his default. He chooses
 * from it, or looks after it.
 */
export abstract class KeptRecordsScreen<Kept extends { id?: number; isDefault?: boolean }> extends LoadedScreen<
  Kept[]
> {
  protected isManaging = false;
  private keyword = '';

  protected abstract get mayManage(): boolean;
  protected abstract words(): Words;
  protected abstract fetch(): Promise<Kept[] | undefined>;
  /** All that a row says: the search looks through it. */
  protected abstract textsOf(record: Kept): (string | undefined)[];
  protected abstract row(record: Kept): Row;
  protected abstract edit(record?: Kept): Promise<void>;
  protected abstract makeDefault: (record: Kept) => Promise<void>;
  /** Reads the list again in any case: a record may be gone although the answer got lost. */
  protected abstract remove: (record: Kept) => Promise<void>;
  /** The way back, where it hands something over. */
  protected leave?: () => void;

  /** Opened to look after the records, not to choose one. */
  protected get isForKeeping(): boolean {
    return false;
  }

  override pageInit(): void {
    this.data = undefined;
    this.keyword = '';
  }

  /** Shows the records as they are now, in the way in which the list was opened. */
  afterFromPageBack(): void {
    this.isManaging = this.isForKeeping;
    void this.load();
  }

  protected async read() {
    return sortDefault(await this.fetch());
  }

  private toggle = () => {
    this.isManaging = !this.isManaging;
    this.update();
  };

  view() {
    const { title, add } = this.words();
    const typed = (text: string) => {
      this.keyword = text;
      this.update();
    };
    const manage = () => html`
      <button class="navbar-link" @click=${this.toggle}>${this.isManaging ? t('完成') : t('管理')}</button>`;
    return html`
      ${navbar({
        title,
        note: orderingFor(),
        back: this.leave,
        right: html`${when(this.mayManage && !this.isForKeeping, manage)}`,
      })}
      ${searchBar({ value: this.keyword, typed })}
      <div class="page-content">${this.content((records) => this.list(records))}</div>
      ${when(this.mayManage, () => bottomButton(add, () => this.edit()))}`;
  }

  private list(records: Kept[]) {
    const { keyword } = this;
    const found = records.filter((record) =>
      [...this.textsOf(record), record.isDefault ? t('默认') : ''].some((text) => text?.includes(keyword)),
    );
    if (found.length > 0) {
      // Another default moves up: a tap must not hit the record that takes the place.
      return repeat(
        found,
        ({ id }) => id,
        (record) => this.card(record),
      );
    }
    const { icon, none, notFound } = this.words();
    return empty({ icon, text: keyword ? notFound : none });
  }

  private card(record: Kept) {
    const { text, isMarked, choose } = this.row(record);
    const isManaging = this.isManaging && this.mayManage;
    const content = html`<span class="cell-text">${text}</span>${chosenMark(isMarked && !isManaging)}`;
    return html`
      <section class="card">
        ${
          choose && !this.isManaging
            ? html`<button class="cell" @click=${choose}>${content}</button>`
            : html`<div class="cell">${content}</div>`
        }
        ${when(isManaging, () => this.tools(record))}
      </section>`;
  }

  private tools(record: Kept) {
    return html`
      <div class="record-tools">
        ${labelledTick(t('设为默认'), !!record.isDefault, () => void this.makeDefault(record))}
        <button class="link soft" @click=${() => this.edit(record)}>${t('编辑')}</button>
        <button class="link soft" @click=${() => this.remove(record)}>${t('删除')}</button>
      </div>`;
  }
}

/** Stands before the notes of the default record. */
export const defaultTag = ({ isDefault }: { isDefault?: boolean }) =>
  when(isDefault, () => html`<span class="tag">${t('默认')}</span>`);
