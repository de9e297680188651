const SYSTEMS = {
  Android: '(Linux; Android 14; Mobile) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0.0.0 Mobile Safari/537.36',
  iOS: '(iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
};

const MARKS = { app: '', weixin: ' MicroMessenger/8.0.50', qel: ' Kivalo/5.2' };

/** Names the phone and the app around the page, as pages tell them apart. */
export function imitateAgent(os: keyof typeof SYSTEMS, host: keyof typeof MARKS): void {
  const agent = `Mozilla/5.0 ${SYSTEMS[os]}${MARKS[host]}`;
  Object.defineProperty(navigator, 'userAgent', { get: () => agent });
}
