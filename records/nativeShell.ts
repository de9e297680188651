/**
 * What the native phone shell offers to the page, under `window.nativeShell`.
 * It announces itself with the document event "plusready".
 */
export interface NativeShell {
  device: { uuid?: string; os: string; vendor?: string };
  runtime: { version?: string; quit(): void; openURL(address: string): void; restart(): void };
  push: { clientId(): string | undefined };
  storage: { getItem(key: string): string | null; setItem(key: string, value: string): void };
  ui: { toast(text: string): void; alert(text: string): void };
  badge: { set(count: number | string): void };
  statusBar: { setStyle(style: 'dark' | 'light'): void };
}
