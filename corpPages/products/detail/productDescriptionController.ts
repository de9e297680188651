/*
 * Passes the description from the page query through richText into a card. It loads nothing
 * itself, so whoever opens the page has to hand the text over.
 */
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { html, navbar, texts } from '../../../services/ui';
import { richText } from '../../../services/ui/richText';

const t = texts('corpPages', 'productDescription');

/** What a product's supplier says of it, as dealers see it. */
export class productDescriptionController extends Screen {
  view() {
    return html`
      ${navbar({ title: t('商品描述') })}
      <div class="page-content">
        <article class="card described">${richText(this.page.query.description)}</article>
      </div>`;
  }
}
publish({ productDescriptionController });
