/**
 * Draws the phone's photographs on a canvas instead of loading them. takePhoto makes a canvas in
 * the scene's real size, scales it so that every scene can draw in the same small units, lays the
 * ground, calls the scene's draw and adds the grain last. The result is a promise of a JPEG blob.
 */
interface Scene {
  name: string;
  width: number;
  height: number;
  ground: [string, string];
  /** The grain of a real photograph makes a file large. */
  grain: number;
  draw(context: CanvasRenderingContext2D): void;
  /** A code that can be read from the picture. */
  code?: string;
}

function shopFront(context: CanvasRenderingContext2D): void {
  context.fillStyle = '#8a3b2e';
  context.fillRect(8, 18, 84, 14);
  context.fillStyle = '#f7e7c5';
  context.font = '9px sans-serif';
  context.fillText('百味源副食', 27, 28.5);
  context.fillStyle = '#33414f';
  for (const x of [10, 38, 66]) context.fillRect(x, 38, 24, 34);
}

function licence(context: CanvasRenderingContext2D): void {
  context.strokeStyle = '#b58b3b';
  context.strokeRect(6, 6, 88, 63);
  context.fillStyle = '#3c3320';
  context.font = '10px sans-serif';
  context.fillText('营业执照', 30, 24);
  for (const y of [36, 44, 52]) context.fillRect(18, y, 64, 1);
}

function receipt(context: CanvasRenderingContext2D): void {
  context.fillStyle = '#fff';
  context.fillRect(30, 4, 40, 68);
  context.fillStyle = '#444';
  // The remainder makes the lines uneven like print: y = 12 gives 25 wide, 18 gives 22 and 24
  // gives 28.
  for (let y = 12; y < 64; y += 6) context.fillRect(35, y, 22 + (y % 9), 1.5);
}

function invitation(context: CanvasRenderingContext2D): void {
  context.fillStyle = '#fff';
  context.fillRect(20, 8, 60, 60);
  context.fillStyle = '#111';
  // 225 cells are 15 rows of 15; cell 16 lies in column 1 of row 1, at 26.6 and 14.6. The sine
  // gives the same irregular pattern each time, but it holds no text: what a reader gets comes
  // from the scene's code.
  for (let cell = 0; cell < 225; cell += 1) {
    if (Math.sin(cell * cell) > 0) context.fillRect(23 + (cell % 15) * 3.6, 11 + Math.floor(cell / 15) * 3.6, 3.6, 3.6);
  }
}

/** The pictures of this phone, drawn on a ground of 100 by 75 when they are first looked at. */
export const scenes: Scene[] = [
  { name: 'shop-front.jpg', width: 2400, height: 1800, ground: ['#9fc3de', '#c9c2b4'], grain: 90, draw: shopFront },
  { name: 'licence.jpg', width: 1600, height: 1200, ground: ['#f4ead2', '#e6d5ae'], grain: 36, draw: licence },
  { name: 'receipt.jpg', width: 800, height: 600, ground: ['#6f5a48', '#4d3d31'], grain: 4, draw: receipt },
  {
    name: 'invitation.jpg',
    width: 600,
    height: 450,
    ground: ['#0a8577', '#07675c'],
    grain: 0,
    draw: invitation,
    code: `${location.origin}/?_redirect=join&alias=norvale&bizId=12`,
  },
];

/**
 * Wraps the callback of toBlob in a promise. The quality runs from 0 to 1.
 */
export const toJpeg = (canvas: HTMLCanvasElement, quality: number): Promise<Blob> =>
  new Promise((resolve) => canvas.toBlob((blob) => resolve(blob!), 'image/jpeg', quality));

export function canvasOf(width: number, height: number) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  return { canvas, context: canvas.getContext('2d')! };
}

function addGrain(context: CanvasRenderingContext2D, { width, height, grain }: Scene): void {
  // Reads real pixels whatever the scale of the context, hence the scene's full width and height.
  const picture = context.getImageData(0, 0, width, height);
  const { data } = picture;
  // Four bytes make a pixel; the fourth, its opacity, is left alone.
  for (let index = 0; index < data.length; index += 4) {
    // One value for all three colours changes the brightness and not the tint. A grain of 90 gives
    // -45 to 45, and the array itself keeps the sums within 0 to 255.
    const noise = (Math.random() - 0.5) * grain;
    for (const channel of [0, 1, 2]) data[index + channel]! += noise;
  }
  context.putImageData(picture, 0, 0);
}

export function takePhoto(scene: Scene): Promise<Blob> {
  const { canvas, context } = canvasOf(scene.width, scene.height);
  // Must come before any drawing. 2400 by 1800 gives 24 both ways, so shapes keep their
  // proportions as long as a scene is 4 to 3.
  context.scale(scene.width / 100, scene.height / 75);
  const light = context.createLinearGradient(0, 0, 0, 75);
  light.addColorStop(0, scene.ground[0]);
  light.addColorStop(1, scene.ground[1]);
  context.fillStyle = light;
  context.fillRect(0, 0, 100, 75);
  scene.draw(context);
  if (scene.grain) addGrain(context, scene);
  return toJpeg(canvas, 0.9);
}
