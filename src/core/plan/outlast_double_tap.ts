export const DOUBLE_TAP_MS = 500

/**
 * The price, but not before a double tap is over. On a fast line the button that pays it would else stand under the
 * finger in time for the second tap. Call it in the tap that asks.
 */
export async function outlastDoubleTap<Price>(quote: Promise<Price>): Promise<Price> {
  const [price] = await Promise.all([quote, new Promise(resolve => setTimeout(resolve, DOUBLE_TAP_MS))])
  return price
}
