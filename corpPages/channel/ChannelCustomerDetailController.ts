/*
 * Shows one customer of the channel and lets the user change its four classes. A choice goes both
 * into the record on screen and into the unsaved changes. Saving doesn't send what is on screen:
 * it reads the record again through read, which passes it through the unsaved changes, and posts
 * the result whole.
 */
import { publish } from '../../app/pageLoader';
import { readUnmasked } from '../../app/readUnmasked';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import type { Page } from '../../app/Screen';
import { leave } from '../../app/views';
import { chooseMasterData } from '../../services/pickers/corpPages/masterData';
import { LoadedScreen } from '../../services/screens/LoadedScreen';
import { readNow } from '../../services/screens/readNow';
import { UnsavedChanges } from '../../services/screens/UnsavedChanges';
import { choiceField, html, navbar, oneAtATime, showError, shownField, texts, toast, when } from '../../services/ui';

const t = texts('corpPages', 'channelCustomerDetail');

/**
 * These names are also the stems of the record's fields: agentArea stands for agentAreaId and
 * agentAreaName.
 */
type Class = 'agentCategory' | 'agentArea' | 'agentLevel' | 'agentIndustry';

/** Each class with its id and its name, among fields that go back as they came. */
type ChannelRecord = { code: string; name: string } & { [Name in Class as `${Name}Id`]?: number | null } & {
  [Name in Class as `${Name}Name`]?: string;
};

/** How a customer of the channel is classed. */
export class ChannelCustomerDetailController extends LoadedScreen<ChannelRecord> {
  private readonly unsaved = new UnsavedChanges<ChannelRecord>();

  override pageInit(page: Page) {
    // Comes before the base class begins, so that whatever it reads through read meets the changes
    // that belong to this id.
    this.unsaved.open(page.query.id);
    super.pageInit(page);
  }

  beforeRemove(page: Page) {
    // Another page of the same address may have taken over this controller before the old one is
    // removed. Closing then would end the changes of the page now in use.
    if (page === this.page) this.unsaved.close();
  }

  /** It is saved whole, so nothing in it may be masked. */
  protected read() {
    const url = format(router.HTTP_AGENT_CHANNELCUSTOMERDETAIL, this.page.query.id);
    return this.unsaved.over(readUnmasked<ChannelRecord>(url));
  }

  private readonly choose = oneAtATime(async (record: ChannelRecord, name: Class) => {
    const chosen = await chooseMasterData(name, record[`${name}Id`]);
    if (!chosen) return;
    // Id and name change together, or the row would show one class and save another: area 4,
    // "North" gives agentAreaId 4 and agentAreaName "North".
    const changes = { [`${name}Id`]: chosen.id, [`${name}Name`]: chosen.name };
    Object.assign(record, changes);
    this.unsaved.typed(changes);
    this.update();
  });

  private readonly save = oneAtATime(async () => {
    // Held from the start, because this.page may be another one after the waiting, and leave must
    // know which page the work was done on.
    const { page } = this;
    const params = await readNow(this.read());
    // Without a fresh record there is nothing whole to post, so the save ends here and the page
    // stays open.
    if (!params) return;
    const url = router.HTTP_AGENT_CHANNECUSTOMERSAVE;
    if (!(await rest.postData({ url, params, showPreloader: true, error: showError }))) return;
    toast(t('保存成功'), 'success');
    await leave(page);
  });

  view() {
    const save = () => html`<button class="navbar-link" @click=${this.save}>${t('保存')}</button>`;
    return html`
      ${navbar({ title: t('客户信息'), right: when(this.data, save) })}
      <div class="page-content">${this.content((record) => this.fields(record))}</div>`;
  }

  private fields(record: ChannelRecord) {
    const row = (name: Class, label: string) =>
      choiceField({ label, value: record[`${name}Name`] ?? '', choose: () => void this.choose(record, name) });
    return html`
      <section class="card">
        ${shownField(t('客户编码'), record.code)} ${shownField(t('客户名称'), record.name)}
        ${row('agentCategory', t('客户分类'))} ${row('agentArea', t('客户区域'))} ${row('agentLevel', t('客户级别'))}
        ${row('agentIndustry', t('客户行业'))}
      </section>`;
  }
}
publish({ ChannelCustomerDetailController });
