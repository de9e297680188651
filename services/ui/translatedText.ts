/**
 * A browser that translates the page puts a `<font>` in the place of each text, and what is drawn there next is written
 * into that. It takes the place back as a text of its own, which is translated in turn.
 */
Object.defineProperty(HTMLFontElement.prototype, 'data', {
  set(this: HTMLFontElement, text: string) {
    this.replaceWith(text);
  },
});
