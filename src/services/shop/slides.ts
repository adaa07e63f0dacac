const film = /\.(mp4|m2v|mkv|rmvb|wmv|avi|flv|mov|m4v)$/i

/** What `<ProductConSwiper>` shows of the JSON text that a product or activity has its pictures in: a film comes first. */
export function slidesOf(sliderImage: string | undefined): { imgUrls: string[]; videoline?: string } {
  const slides = JSON.parse(sliderImage || '[]') as string[]
  return film.test(slides[0] ?? '') ? { videoline: slides[0], imgUrls: slides.slice(1) } : { imgUrls: slides }
}
