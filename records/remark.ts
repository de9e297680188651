/** Why the server wouldn't take what a user remarks on a document. */
export function remarkProblem(remark = ''): 'tooLong' | 'badCharacter' | undefined {
  if (remark.length > 255) return 'tooLong';
  return /[<>#^\\-]/.test(remark) ? 'badCharacter' : undefined;
}
