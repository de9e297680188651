/**
 * What the native phone shell offers to the page, under `window.nativeShell`.
 * It announces itself with the document event "plusready".
 */
export interface NativeShell {
  device: DeviceInfo & {
    os: string;
    /** The full description, which takes the shell a while. */
    details(): Promise<DeviceInfo>;
  };
  runtime: {
    version?: string /** Of this app at the payment providers. */;
    appId?: string;
    quit(): void;
    openURL(address: string): void;
    restart(): void;
  };
  push: {
    clientId(): string | undefined;
    /** Removes the delivered messages from the system's notification area. */
    clear(): void;
  };
  storage: {
    getItem(key: string): string | null;
    setItem(key: string, value: string): void;
    removeItem(key: string): void;
  };
  ui: {
    toast(text: string): void;
    alert(text: string): void;
    /** Answers with the index of the tapped button. */
    confirm(text: string, options: { title: string; buttons: string[] }): Promise<number>;
    /** Shows the shell's waiting sign until the answer is called. */
    wait(text?: string): () => void;
  };
  badge: { set(count: number | string): void };
  statusBar: { setStyle(style: 'dark' | 'light'): void };
  network: { type(): NetworkType };
  location: {
    position(): Promise<Position>;
  };
  /** The web views of the app. Each shows a page and may open others over it. */
  views: {
    open(options: ViewOptions): ChildView;
    /** The view that this page stands in. */
    own: { extras: Record<string, unknown>; close(): void; opener?: ChildView };
    /** Closes all views but the first one of the app. */
    closeOthers(): void;
  };
  scanner: {
    /** Shows the camera in this area and reads codes, of all formats or of these, until it is stopped. */
    start(area: HTMLElement, read: (text: string, format: string) => void, formats?: CodeFormat[]): Promise<Camera>;
    /** The code in a picture; fails when there is none. */
    readPicture(path: string): Promise<string>;
  };
  camera: { takePicture(): Promise<string> };
  album: {
    /** Lets the user choose one picture; fails when he leaves without. */
    choosePicture(): Promise<string[]>;
    save(path: string): Promise<void>;
  };
  files: {
    size(path: string): Promise<number>;
    /** Writes a smaller copy and answers with its path. The width is a part of the picture's own. */
    compress(path: string, options: { quality: number; width: number }): Promise<string>;
    /** Sends the file as the part "file" of a form. */
    upload(path: string, address: string, fields: Record<string, string>): Promise<{ status: number; text: string }>;
    /** Loads a file into the public download folder. */
    download(address: string, name: string): Promise<{ status: number; path: string }>;
  };
  share: { services(): Promise<ShareService[]> };
  payment: { channels(): Promise<PaymentChannel[]> };
  plugins: {
    /** Keeps who waits for an answer that comes later, and gives the id that stands for them. */
    register(ok?: Ok, fail?: Fail): string;
    run(service: string, action: string, values: unknown[]): void;
    runSync(service: string, action: string, values: unknown[]): unknown;
  };
  /** Only terminals with a receipt printer have it. */
  printing?: Printing;
  /** The client installs it at its start on Android. */
  JavaToJs?: JavaToJs;
  on<Name extends keyof ShellEvents>(event: Name, handler: (detail: ShellEvents[Name]) => void): void;
  speech: {
    /** Answers with what it heard: a text, or pieces of one. */
    recognize(options: { engine: 'iFly' }): Promise<string | string[]>;
  };
}

export interface ShellEvents {
  pause: undefined;
  resume: undefined;
  back: undefined;
  network: undefined;
  /** A message has arrived while the app is open. */
  push: PushMessage;
  /** A message has been tapped in the system's notification area. */
  pushTapped: PushMessage;
}

export type CodeFormat = 'QR_CODE' | 'EAN_13' | 'EAN_8' | 'CODE_39' | 'CODE_93' | 'CODE_128';

export interface Camera {
  /** The light goes out, too. */
  stop(): void;
  setLight(on: boolean): void;
}

export interface DeviceInfo {
  uuid?: string;
  vendor?: string;
  model?: string;
}

export type NetworkType = 'unknown' | 'none' | 'ethernet' | 'wifi' | '2g' | '3g' | '4g' | '5g';

export interface Position {
  latitude: number;
  longitude: number;
  address?: string;
}

/** What a promise of the shell fails with. */
export interface ShellFailure {
  /** Of a location, 1: not permitted, 2: unavailable, 3: timed out, 4: unknown. */
  code: number;
  message: string;
}

interface ViewOptions {
  url: string;
  id: string;
  /** What the page finds in `views.own.extras`. */
  extras?: Record<string, unknown>;
  /** How far from the upper edge of this page the view begins. */
  top?: number;
  /** What lies under it shows through, as far as its page allows. */
  isClear?: boolean;
}

export interface ChildView {
  close(): void;
  /** Calls a function that the page publishes under this name, such as `scanCallBack`. */
  call(name: string, ...values: unknown[]): void;
  /** The value of a field on the page, by its id. */
  readField(id: string): Promise<string | undefined>;
  on(event: 'loading' | 'loaded' | 'closed', handler: () => void): void;
}

/** The message itself is JSON text: in `content` on an iPhone, in `payload` elsewhere. */
export interface PushMessage {
  content: string;
  /** An iPhone may have made a record of it. */
  payload: string | object;
}

/** An app of the phone with which its user pays. */
export interface PaymentChannel {
  id: 'alipay' | 'wxpay';
  description: string;
  /** The app is installed. */
  ready: boolean;
  install(): void;
  /** Takes the order as the provider has written it. Fails with a code of his when nothing is paid. */
  pay(order: string): Promise<void>;
}

/** What draws for a receipt printer. */
export interface Printing {
  /** Of the print service, such as "1.1". */
  version?: string;
  /** The address of a picture with the code of a text: 1003 is a QR code, 1002 a barcode of this format. */
  drawCode(kind: 1002 | 1003, text: string, options?: { format: string; fontSize: number }): string;
  /** The picture of an element, as a data address. */
  toImage(element: HTMLElement, type: 'image/jpeg'): Promise<string>;
}

type Ok = (answer: never) => void;
type Fail = (failure: ShellFailure) => void;

/** The hardware of a POS terminal: its printer and its card reader. */
export interface JavaToJs {
  HardwareInterface(a1?: unknown, a2?: unknown, a3?: unknown, a4?: unknown, ok?: Ok, fail?: Fail): void;
  HardwareInterfaceArrayArgu(values: unknown[], ok?: Ok, fail?: Fail): void;
  HardwareInterfaceSync(a1?: unknown, a2?: unknown, a3?: unknown, a4?: unknown): unknown;
  HardwareInterfaceSyncArrayArgu(values: unknown[]): unknown;
  HardwareInterfacePay(
    provider: 'UMS',
    kind: 'ALL',
    order: TerminalOrder,
    ok?: (answer: { transData?: TerminalRecord }) => void,
    fail?: Fail,
  ): void;
}

export interface TerminalOrder {
  extOrderNo: string;
  /** In fen. */
  amt: number;
}

/** What a terminal knows of a payment. "00": the card has been charged. */
export interface TerminalRecord {
  resCode: string;
  resDesc?: string;
  [field: string]: unknown;
}

export interface ShareService {
  id: string;
  description: string;
  authenticated: boolean;
  authorize(): Promise<void>;
  send(message: { scene: 'WXSceneSession'; content?: string; pictures?: string[] }): Promise<void>;
}
