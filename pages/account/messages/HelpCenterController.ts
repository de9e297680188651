/*
 * Shows the help articles by category and, below them, a way to the supplier's official account.
 * `read` joins the answers of two requests into one `Help`, which `view` passes on to `help` for
 * drawing. Tapping an article opens the notice detail page, and tapping the account shows its
 * picture in a dialog.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { open } from '../../../app/views';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { dialog, empty, html, icon, navbar, showError, texts, when } from '../../../services/ui';

const t = texts('pages', 'helpCenter');

interface Category {
  name: string;
  subArticle?: { id: number; name: string }[] | null;
}

/** Where people follow the supplier. */
interface OfficialAccount {
  weChatImg?: string;
  weChatDescription?: string;
}

interface Help {
  categories: Category[];
  official?: OfficialAccount;
}

export class HelpCenterController extends LoadedScreen<Help> {
  protected async read() {
    const request = { error: showError, isAwaited: true };
    // Neither request needs the other's answer, so they run side by side, with the same error
    // handling from `request`.
    const [categories, official] = await Promise.all([
      rest.getJSON<Category[] | null>({ url: router.HTTP_AGENT_GETHELPCATEGORIES, ...request }),
      rest.getJSON<OfficialAccount>({ url: router.HTTP_AGENT_GETUSERINFO, ...request }),
    ]);
    // The categories alone decide whether there is a result: without their reply it is falsy,
    // while a missing account reply merely leaves `official` undefined.
    return categories && { categories: categories.data ?? [], official: official?.data };
  }

  private showCode = ({ weChatImg }: OfficialAccount) =>
    dialog({
      kind: 'success',
      title: t('微信公众号'),
      content: () =>
        html`<img class="document-code" src=${weChatImg!} width="200" height="200" alt=${t('微信公众号')} />`,
      buttons: [{ text: t('确定'), value: true, strong: true }],
    });

  view() {
    return html`
      ${navbar({ title: t('帮助中心') })}
      <div class="page-content">
        ${this.content((help) => this.help(help))}
      </div>`;
  }

  private help({ categories, official }: Help) {
    // An account without a picture has nothing to open, so with no categories the empty state
    // appears even if a description came.
    if (categories.length === 0 && !official?.weChatImg) {
      return empty({ icon: icon('circle-help'), text: t('暂无帮助内容') });
    }
    return html`
      ${categories.map((category) => this.category(category))}
      ${when(official?.weChatImg, () => this.officialAccount(official!))}`;
  }

  private category({ name, subArticle }: Category) {
    // `type=help` makes the detail page ask for an article; without it the same id would be looked
    // up as a notice.
    const row = (article: { id: number; name: string }) => html`
      <button class="cell" @click=${() => open(`pages/noticeDetail.html?type=help&id=${article.id}`)}>
        <span class="cell-text">${article.name}</span>${icon('chevron-right')}
      </button>`;
    // `subArticle` may be null or absent, and the card then holds the category's name alone.
    return html`<section class="card"><h2 class="card-title">${name}</h2>${subArticle?.map(row)}</section>`;
  }

  private officialAccount(official: OfficialAccount) {
    return html`
      <section class="card">
        <h2 class="card-title">${t('企业公众号')}</h2>
        <button class="cell" @click=${() => this.showCode(official)}>
          <span class="cell-text">${official.weChatDescription || t('公众号')}</span>${icon('qr-code')}
        </button>
      </section>`;
  }
}
publish({ HelpCenterController });
