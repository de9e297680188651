const counts = new Map<string, number>();

/**
 * `<count-badge of="cart">` shows a count wherever it stands, and nothing at zero.
 * With `dot` it only marks that there is something.
 */
class CountBadge extends HTMLElement {
  connectedCallback() {
    this.draw();
  }

  draw() {
    const count = counts.get(this.getAttribute('of') ?? '') ?? 0;
    const dot = this.hasAttribute('dot');
    this.className = dot ? 'badge dot' : 'badge';
    this.hidden = count <= 0;
    this.textContent = dot ? '' : count > 99 ? '99+' : String(count);
  }
}

customElements.define('count-badge', CountBadge);

export function setCount(name: string, count: number): void {
  counts.set(name, count);
  for (const badge of document.querySelectorAll<CountBadge>(`count-badge[of=${name}]`)) badge.draw();
}
