/*
 * Checks descriptions in both directions: blocks are written as markup, and that markup is read
 * back into blocks.
 */
import { expect, test } from 'vitest';
import { type Block, toBlocks, toMarkup } from './description';

/**
 * The ampersand and quotes in the address show that it is escaped inside the src attribute and
 * restored on reading.
 */
const picture = { picture: 'https://static.example/1.jpg?w=3&h="4"' };

// Each row holds a name, the blocks, their markup and the blocks read back. The last differs from
// the first where an empty text is dropped or a closing one is added.
test.each<[string, Block[], string, Block[]]>([
  [
    'texts around a picture',
    [{ text: '产地直采' }, picture, { text: '当日达' }],
    '<p>产地直采</p><img src="https://static.example/1.jpg?w=3&amp;h=&quot;4&quot;"/><p>当日达</p>',
    [{ text: '产地直采' }, picture, { text: '当日达' }],
  ],
  [
    'a picture at the end',
    [picture],
    '<img src="https://static.example/1.jpg?w=3&amp;h=&quot;4&quot;"/>',
    [picture, { text: '' }],
  ],
  [
    'an empty text between others',
    [{ text: '一' }, { text: '' }, { text: '二' }],
    '<p>一</p><p>二</p>',
    [{ text: '一' }, { text: '二' }],
  ],
  [
    'signs that markup is made of, and lines',
    [{ text: '5<6 & "&lt;"\n<img onerror="alert(1)"/>' }],
    '<p>5&lt;6 &amp; &quot;&amp;lt;&quot;<br/>&lt;img onerror=&quot;alert(1)&quot;/&gt;</p>',
    [{ text: '5<6 & "&lt;"\n<img onerror="alert(1)"/>' }],
  ],
  ['nothing', [{ text: '' }], '', [{ text: '' }]],
])('a description keeps %s', (_, blocks, markup, after) => {
  expect(toMarkup(blocks)).toBe(markup);
  expect(toBlocks(markup)).toEqual(after);
});
