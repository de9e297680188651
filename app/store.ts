const DAY = 86_400_000;

/** The cookie form keeps what older versions wrote: %XX below 256, %uXXXX above. */
function escapeText(text: string): string {
  return text.replace(/[^\w@*+\-./]/g, (character) => {
    const code = character.charCodeAt(0);
    const hex = code.toString(16).toUpperCase();
    return code < 256 ? `%${hex.padStart(2, '0')}` : `%u${hex.padStart(4, '0')}`;
  });
}

function unescapeText(text: string): string {
  return text.replace(/%u([\da-f]{4})|%([\da-f]{2})/gi, (_, long, short) =>
    String.fromCharCode(Number.parseInt(long ?? short, 16)),
  );
}

function writeCookie(name: string, value: string, expires: number): void {
  const secure = location.protocol === 'https:' ? '; secure' : '';
  // biome-ignore lint/suspicious/noDocumentCookie: the asynchronous cookie store is missing on older phones
  document.cookie = `${name}=${escapeText(value)}; expires=${new Date(expires).toUTCString()}; samesite=lax; path=/${secure}`;
}

/** One of the browser's storages. What it refuses lasts as long as the page. */
function storage(name: 'localStorage' | 'sessionStorage') {
  const instead = new Map<string, string>();
  return {
    set(key: string, value: string): void {
      try {
        // A full storage refuses the new value, and must not answer with the old one.
        globalThis[name].removeItem(key);
        globalThis[name].setItem(key, value);
        instead.delete(key);
      } catch {
        instead.set(key, value);
      }
    },

    get(key: string): string | null {
      const kept = instead.get(key);
      if (kept !== undefined) return kept;
      try {
        return globalThis[name].getItem(key);
      } catch {
        return null;
      }
    },

    remove(key: string): void {
      instead.delete(key);
      try {
        globalThis[name].removeItem(key);
      } catch {
        // There is nothing to remove.
      }
    },
  };
}

export const onDevice = storage('localStorage');
export const inTab = storage('sessionStorage');

/**
 * Texts that outlive the page. Each is kept in local storage and in a cookie of the same name,
 * since some hosts lose one of the two.
 */
export const store = {
  set(key: string, value: unknown): void {
    onDevice.set(key, String(value));
    store.setCookie(key, value, 7);
  },

  get: (key: string): string | null => onDevice.get(key) || store.getCookie(key),

  remove(key: string): void {
    onDevice.remove(key);
    store.delCookie(key);
  },

  /** In characters, keys not counted. */
  size(): number {
    try {
      return Object.values<string>(localStorage).reduce((total, { length }) => total + length, 0);
    } catch {
      return 0;
    }
  },

  setCookie(name: string, value: unknown, expireDays = 30): void {
    // Browsers refuse a value that is too long, and would keep the one before.
    store.delCookie(name);
    writeCookie(name, String(value), Date.now() + expireDays * DAY);
  },

  getCookie(name: string): string | null {
    const cookie = document.cookie.split(/;\s*/).find((item) => item.startsWith(`${name}=`));
    return cookie ? unescapeText(cookie.slice(name.length + 1)) : null;
  },

  delCookie(name: string): void {
    if (store.getCookie(name) !== null) writeCookie(name, '', 0);
  },
};

/** A stored record, or nothing when there is none or it is damaged. */
export function readStored<T>(key: string, name = key): T | undefined {
  const text = store.get(key);
  if (!text) return undefined;
  try {
    return JSON.parse(text) as T;
  } catch {
    console.log(`init ${name} error: ${text}`);
    return undefined;
  }
}
