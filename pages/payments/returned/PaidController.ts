/** How often the window around this page is told, until it closes it. */
const PERIOD = 3000;

/** A payment provider leads back to this page. It says so to the popup in which the client has opened him. */
function tell(): void {
  if (parent === window) return;
  parent.postMessage({ data: '支付成功！' }, '*');
  setTimeout(tell, PERIOD);
}

tell();
