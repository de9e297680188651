import { rest } from '../../app/rest';
import { confirm, html, PagedList, repeat, showError, swipeRow, type TemplateResult, texts, toast } from '../ui';

const t = texts('services', 'deletableList');

interface Deletion<Row> {
  idOf: (row: Row) => number;
  question: () => string;
  /** Where a row is deleted; with `isSure` the server asks no more. */
  urlOf: (row: Row, isSure: boolean) => string;
}

/** A list whose rows are pushed aside to delete them. */
export class DeletableList<Row> extends PagedList<Row> {
  /** Those that are being deleted are off the screen already, and come back only when that fails. */
  private gone = new Set<number>();

  constructor(
    fetchPage: ConstructorParameters<typeof PagedList<Row>>[0],
    changed: () => void,
    private readonly deletion: Deletion<Row>,
  ) {
    super(fetchPage, changed);
  }

  /** Answers whether the row is gone. The server may ask first: it answers code 987. */
  private async request(row: Row, isSure = false): Promise<boolean> {
    let question: string | undefined;
    const reply = await rest.postData({
      url: this.deletion.urlOf(row, isSure),
      params: { _method: 'DELETE' },
      error(refusal) {
        if (refusal.code === 987) question = refusal.message;
        else showError(refusal);
      },
    });
    if (reply) return true;
    return question !== undefined && (await confirm(question, { title: t('提示信息') })) && this.request(row, true);
  }

  private async delete(row: Row): Promise<void> {
    const { gone } = this;
    const { idOf, question } = this.deletion;
    if (!(await confirm(question(), { title: t('提示信息') }))) return;
    gone.add(idOf(row));
    this.changed();
    if (await this.request(row)) {
      toast(t('删除成功！'), 'success');
      await this.renew();
    } else {
      gone.delete(idOf(row));
      this.changed();
    }
  }

  card(rows: Row[], draw: (row: Row) => TemplateResult, mayDelete: boolean): TemplateResult {
    const { idOf } = this.deletion;
    return html`
      <div class="card">
        ${repeat(
          rows.filter((row) => !this.gone.has(idOf(row))),
          idOf,
          (row) => (mayDelete ? swipeRow(draw(row), { text: t('删除'), tapped: () => this.delete(row) }) : draw(row)),
        )}
      </div>`;
  }
}
