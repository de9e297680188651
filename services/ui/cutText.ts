/** The beginning of a text, counted as servers do: a plain emoji is two characters, of which none stays alone. */
export function cutText(text: string, length: number, lengthOf = (part: string) => part.length): string {
  if (lengthOf(text) <= length) return text;
  let room = length;
  let end = 0;
  for (const character of text) {
    room -= lengthOf(character);
    if (room < 0) break;
    end += character.length;
  }
  return text.slice(0, end);
}
