/*
 * Edits a description as a list of text and picture blocks. pageInit parses the markup it is given
 * into blocks, each handler changes them and calls update, and update reports the current markup
 * to the opener. Submitting sends the markup back as the page's result. Pictures and speech arrive
 * later, so their handlers first check that the blocks are still the same list.
 */
import { publish } from '../../app/pageLoader';
import { type Page, Screen } from '../../app/Screen';
import { back } from '../../app/views';
import { addPicture } from '../../services/device/pictures';
import { listen } from '../../services/device/speech';
import { html, icon, menuAt, navbar, oneAtATime, repeat, textArea, texts } from '../../services/ui';
import { type Block, toBlocks, toMarkup } from './description';

const t = texts('corpPages', 'addDescribe');

type Picture = Extract<Block, { picture: string }>;

/** Writes the description of a product: texts with pictures between them. */
export class AddDescribeController extends Screen {
  private blocks: Block[] = [];

  pageInit({ query }: Page) {
    // The opener encodes the markup, so it is decoded before parsing. Missing content gives a
    // single empty text.
    this.blocks = toBlocks(decodeURIComponent(query.content ?? ''));
  }

  override update() {
    super.update();
    // Runs with each update, so the opener can keep the text before it is submitted; an opener
    // that passes no callback is skipped.
    this.page.query.written?.(toMarkup(this.blocks));
  }

  /** The text in which the user goes on: there is always one at the end. */
  private get lastText() {
    // The cast relies on toBlocks ending with a text and on add placing an empty one after each
    // picture.
    return this.blocks.at(-1) as Extract<Block, { text: string }>;
  }

  private goOn() {
    this.update();
    [...this.page.container.querySelectorAll('textarea')].at(-1)?.focus();
  }

  private takePicture = () => addPicture('mf/uploadImage', 'productdetails');

  private add = oneAtATime(async () => {
    const { blocks } = this;
    const file = await this.takePicture();
    // pageInit assigns a new array, so a picture that arrives after another description was loaded
    // is dropped.
    if (!file?.cUrl || blocks !== this.blocks) return;
    // An empty closing text gives way to the picture: a lone empty text becomes picture and empty
    // text, while 'a' becomes 'a', picture and empty text.
    if (!this.lastText.text) blocks.pop();
    blocks.push({ picture: file.cUrl }, { text: '' });
    this.goOn();
  });

  private speak = oneAtATime(async () => {
    const { blocks } = this;
    const heard = await listen(true);
    // Speech heard for a list that has since been replaced is dropped in the same way.
    if (!heard || blocks !== this.blocks) return;
    this.lastText.text += heard;
    this.goOn();
  });

  private change = oneAtATime(async (block: Picture, edge: Element) => {
    const choice = await menuAt(edge, [t('更换'), t('删除')]);
    // If no new picture comes, the block keeps its present address.
    if (choice === 0) block.picture = (await this.takePicture())?.cUrl ?? block.picture;
    if (choice === 1) this.blocks.splice(this.blocks.indexOf(block), 1);
    this.update();
  });

  /** The paper below the text belongs to it. */
  private tapPaper = ({ target, currentTarget }: Event) => {
    // Taps on a text or picture bubble up to the section too, and must not move the focus to the
    // end.
    if (target === currentTarget) this.goOn();
  };

  private submit = () => void back({ content: encodeURIComponent(toMarkup(this.blocks)) });

  view() {
    return html`
      ${navbar({ title: t('添加商品描述') })}
      <div class="page-content">
        <section class="card description" @click=${this.tapPaper}>
          ${repeat(
            this.blocks,
            (block) => block,
            (block) => this.block(block),
          )}
        </section>
      </div>
      <div class="bottom-bar">
        <button class="description-tool" aria-label=${t('添加图片')} @click=${this.add}>${icon('image-plus')}</button>
        <button class="description-tool" aria-label=${t('语音输入')} @click=${this.speak}>${icon('mic')}</button>
        <button class="button wide" @click=${this.submit}>${t('提交')}</button>
      </div>`;
  }

  private block(block: Block) {
    if ('picture' in block) {
      // The edge is looked up right away, since currentTarget is set only while the event is being
      // handled.
      const tapped = ({ currentTarget }: Event) =>
        this.change(block, (currentTarget as Element).querySelector('.description-edge')!);
      return html`
        <button class="description-picture" @click=${tapped}>
          <img src=${block.picture} alt="" /><span class="description-edge">${t('编辑图片')}</span>
        </button>`;
    }
    const changed = (text: string) => {
      block.text = text;
      this.update();
    };
    // The hint appears only while this text is the sole block, not beside pictures or other texts.
    const placeholder = this.blocks.length === 1 ? t('请输入商品描述') : undefined;
    return textArea({ value: block.text, label: t('商品描述'), placeholder, changed });
  }
}
publish({ AddDescribeController });
