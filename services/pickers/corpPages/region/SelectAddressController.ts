/*
 * Walks down from a country to a county, one request for each level, and hands the chosen regions
 * back together. `preprocess` fetches the countries before the page goes on, and `show` starts
 * over with one of them. From then on `choose` and `load` take turns: a tap cuts the choice to its
 * level, and `load` fills the column behind it. The length of `chosen` therefore tells which level
 * is loaded next. The third region, or a region with nothing below it, ends the choice through
 * `handBack`.
 */
import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { Screen } from '../../../../app/Screen';
import { back, currentPage } from '../../../../app/views';
import { busy, html, icon, menuAt, navbar, nothing, pickList, repeat, texts } from '../../../ui';

const t = texts('services', 'selectAddress');

interface Region {
  id: number | string;
  shortName: string;
  code?: number | string;
}

/**
 * How many regions make a full choice; `names` is also filled up to this length.
 */
const COUNTY = 3;

/** Digits become numbers, as openers expect; "011" stays a text. */
const toNumber = (value?: number | string) => (String(Number(value)) === String(value) ? Number(value) : value);

/** Province, city and county side by side. */
export class SelectAddressController extends Screen {
  private countries: Region[] = [];
  private country?: Region;
  /** One list of regions for each level; the last is absent while it loads. */
  private columns: (Region[] | undefined)[] = [];
  private chosen: Region[] = [];
  /**
   * Number of the newest request, by which `load` knows a reply that has been overtaken.
   */
  private latest = 0;

  /**
   * Without a reply `next` isn't called, so `pageInit` can count on `countries` being a list,
   * though perhaps an empty one.
   */
  async preprocess(content: HTMLElement, _url: string, next: (content: HTMLElement) => void) {
    const countries = await busy(this.fetch(0, 0));
    if (!countries) return;
    this.countries = countries;
    next(content);
  }

  pageInit() {
    this.show(this.countries[0]);
  }

  private async fetch(iParentId: Region['id'], levelType: number): Promise<Region[] | undefined> {
    const reply = await rest.getJSON<Region[] | null>({
      url: router.HTTP_BASE_GETADDRESSFORMOBILEBYPARENT,
      params: { iParentId, levelType },
      isAwaited: true,
    });
    // Undefined means that the request failed, an empty list that there are no regions below.
    // `load` treats the two differently, so they must stay apart.
    return reply && (reply.data ?? []);
  }

  /**
   * `chosen` must be emptied before `load`, which takes the level from its length: 0 drops every
   * column of the country before.
   */
  private show(country?: Region) {
    this.country = country;
    this.chosen = [];
    void this.load(country?.id ?? 0);
  }

  /** Fills the column behind the regions chosen so far. */
  private async load(parentId: Region['id']) {
    // With a province chosen the level is 1: the province column stays, an undefined one behind it
    // shows the spinner, and level type 2 is requested.
    const level = this.chosen.length;
    this.latest += 1;
    const request = this.latest;
    this.columns = [...this.columns.slice(0, level), undefined];
    this.update();
    const regions = await this.fetch(parentId, level + 1);
    // A newer call has already rebuilt `columns`, so an overtaken reply must touch neither them
    // nor `chosen`.
    if (request !== this.latest) return;
    this.columns.pop();
    if (regions) this.columns.push(regions);
    // Another tap tries again.
    else this.chosen.pop();
    // After a failure at level 0 `columns` is empty, and the view offers a retry in place of the
    // columns.
    this.update();
    // Some cities have no counties.
    if (regions?.length === 0 && level > 0 && this.page === currentPage()) this.handBack();
  }

  private choose(region: Region, level: number) {
    // A full choice is already being handed back, so further taps are ignored.
    if (this.chosen.length === COUNTY) return;
    // Regions behind the tapped level are dropped: with province and city chosen, a tap on another
    // province leaves just that one, and its cities are loaded.
    this.chosen = [...this.chosen.slice(0, level), region];
    if (this.chosen.length < COUNTY) {
      void this.load(region.id);
      return;
    }
    this.update();
    this.handBack();
  }

  private handBack() {
    const { chosen } = this;
    void back({
      container: this.page.query.container,
      value: chosen.map(({ id }) => toNumber(id)),
      name: chosen.map(({ shortName }) => `${shortName} `).join(''),
      names: Array.from({ length: COUNTY }, (_, level) => chosen[level]?.shortName ?? ''),
      code: toNumber(chosen.at(-1)?.code),
      country: this.country?.shortName,
    });
  }

  private async chooseCountry(event: Event) {
    // The menu may end without an index; the present country and choice then stay.
    const index = await menuAt(
      event.currentTarget as Element,
      this.countries.map(({ shortName }) => shortName),
      this.countries.indexOf(this.country!),
    );
    if (index !== undefined) this.show(this.countries[index]);
  }

  view() {
    const countrySwitch = () => html`
      <button class="navbar-link" @click=${(event: Event) => this.chooseCountry(event)}>
        ${this.country?.shortName}${icon('chevron-down')}
      </button>`;
    // The parent serves as the column's key, so cities of another province make a new column while
    // the province column keeps its own. At level 0 there is no region before it and the country
    // stands in.
    const columns = this.columns.map((regions, level) => ({
      regions,
      level,
      parent: this.chosen[level - 1] ?? this.country,
    }));
    return html`
      ${navbar({ title: t('选择地址'), right: this.countries.length > 1 ? countrySwitch() : nothing })}
      ${
        columns.length > 0
          ? html`<div class="page-content region-columns">
              ${repeat(
                columns,
                ({ parent }) => parent,
                ({ regions, level }) => this.column(regions, level),
              )}
            </div>`
          : pickList({ choose: () => {}, retry: () => this.show(this.country) })
      }`;
  }

  private column(regions: Region[] | undefined, level: number) {
    const rows = () =>
      regions?.map(
        (region) => html`
          <button
            class="region ${this.chosen[level] === region ? 'on' : ''}"
            aria-pressed=${this.chosen[level] === region ? 'true' : 'false'}
            @click=${() => this.choose(region, level)}
          >
            ${region.shortName}
          </button>`,
      );
    const none = () => html`<p class="list-end">${t('没有下级地区')}</p>`;
    // Still loading, unlike an empty list, which gets a text of its own.
    if (!regions) return html`<div class="region-column" aria-busy="true"><div class="spinner small"></div></div>`;
    return html`<div class="region-column">${regions.length > 0 ? rows() : none()}</div>`;
  }
}
publish({ selectAddressController: SelectAddressController });
