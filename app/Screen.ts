import { draw, type TemplateResult, updateLayers } from '../services/ui';

/** One showing of a page. */
export interface Page {
  /** The `data-page` of its markup: how other screens tell it apart. */
  name: string;
  /** The address it was opened with, parameters included. */
  url: string;
  /** What it was opened with; on a return from another page, what that page handed back. */
  query: PageQuery;
  container: HTMLElement;
  /** The page that was left to show this one. */
  fromPage?: Page;
}

// biome-ignore lint/suspicious/noExplicitAny: each pair of screens agrees on what it hands over
export type PageQuery = Record<string, any>;

/** The protocol between the page loader and a screen. There is one controller for each page address. */
export interface PageController {
  /** The showing that the controller serves now; the loader keeps it current. */
  page?: Page;
  /** It tells the pages of its address apart, or shows the same on all: none has to begin anew. */
  readonly servesAll?: boolean;
  /** Hands the page to `next` when it may open. By the time it ends, that is decided. */
  preprocess?(content: HTMLElement, url: string, next: (content: HTMLElement) => void): void | Promise<void>;
  pageInit?(page: Page): void;
  /** The page is about to come into view: for the first time, or because the one above it was left. */
  afterFromPageBack?(page: Page): void;
  beforeRemove?(page: Page): void;
  update?(): void;
  /** Answers true when the screen itself has dealt with the back key. */
  takesBack?(): boolean;
  /** The tenant's own step, once the page shows its data. */
  pageInit_Extend?(page: Page): void;
}

/**
 * A screen drawn from its state. A controller lives as long as the client and serves every visit
 * of its address, so `pageInit` sets the state anew; what it sets at once is drawn before the page slides in.
 */
export abstract class Screen<Visit extends object = never> implements PageController {
  page!: Page;
  /** By the containers of their pages. */
  private readonly visits = new WeakMap<HTMLElement, Visit>();

  /**
   * What belongs to this visit alone. `pageInit` sets it as a whole; with `servesAll` each page of the address finds its
   * own again. After a wait the screen may serve another one: whoever goes on then keeps his visit in a variable.
   */
  protected get visit(): Visit {
    return this.visits.get(this.page.container)!;
  }

  protected set visit(visit: Visit) {
    this.visits.set(this.page.container, visit);
  }

  abstract view(): TemplateResult;

  /** Draws the screen and the sheets that it has opened again, touching only what changed. */
  update(): void {
    const { container } = this.page;
    // A reply may come after the page has been left.
    if (container.isConnected) draw(this.view(), container);
    updateLayers();
  }
}
