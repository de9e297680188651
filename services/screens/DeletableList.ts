import { confirm, html, PagedList, pagedRows, swipeRow, type TemplateResult, texts, toast } from '../ui';
import { deleteRecord } from './deleteRecord';

const t = texts('services', 'deletableList');

interface Deletion<Row> {
  idOf: (row: Row) => number;
  question: () => string;
  /** What the user is told afterwards, if not the usual. */
  done?: () => string;
  /** Where a row is deleted; with `isSure` the server asks no more. */
  urlOf: (row: Row, isSure: boolean) => string;
  /** What is sent there, unless the address says it all. */
  paramsOf?: (row: Row) => object;
  /** Why a row can't be deleted, if so. */
  obstacle?: (row: Row) => string | undefined;
}

/** A list whose rows are pushed aside to delete them. */
export class DeletableList<Row> extends PagedList<Row> {
  constructor(
    fetchPage: ConstructorParameters<typeof PagedList<Row>>[0],
    changed: () => void,
    private readonly deletion: Deletion<Row>,
  ) {
    super(fetchPage, changed);
  }

  private async delete(row: Row): Promise<void> {
    const { idOf, question, done, urlOf, paramsOf, obstacle } = this.deletion;
    const reason = obstacle?.(row);
    if (reason) {
      toast(reason, 'tips');
      return;
    }
    if (!(await confirm(question()))) return;
    if (await deleteRecord((isSure) => urlOf(row, isSure), paramsOf?.(row))) {
      this.rows = this.rows?.filter((one) => idOf(one) !== idOf(row));
      this.changed();
      toast(done?.() ?? t('删除成功！'), 'success');
    }
    // It may be deleted although the answer got lost, or by somebody else.
    await this.renew();
  }

  card(rows: Row[], draw: (row: Row) => TemplateResult, mayDelete: boolean): TemplateResult {
    const { idOf } = this.deletion;
    return html`
      <div class="card">
        ${pagedRows(rows, idOf, (row) =>
          mayDelete ? swipeRow(draw(row), { text: t('删除'), tapped: () => this.delete(row) }) : draw(row),
        )}
      </div>`;
  }
}
