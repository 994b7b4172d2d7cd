import DOMPurify, { type Config } from 'dompurify'
import { ROOT } from '@/app/config'

// In a file of its own, so that pages without foreign markup don't load the sanitiser.

/**
 * Elements that mark up a text, and what can be said of them. Styles, names and classes would reach the app around the text,
 * and what is typed into a form that somebody else has written goes to him.
 */
const MARKUP: Config & { RETURN_DOM: true } = {
  ALLOWED_TAGS: [
    '#text', 'a', 'abbr', 'address', 'article', 'audio', 'b', 'big', 'blockquote', 'br', 'caption', 'center', 'cite', 'code', 'col', 'colgroup', 'dd', 'del',
    'details', 'div', 'dl', 'dt', 'em', 'figcaption', 'figure', 'font', 'footer', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'header', 'hr', 'i', 'img', 'ins', 'kbd',
    'li', 'main', 'mark', 'ol', 'p', 'pre', 'q', 's', 'section', 'small', 'source', 'span', 'strike', 'strong', 'sub', 'summary', 'sup', 'table', 'tbody', 'td',
    'tfoot', 'th', 'thead', 'time', 'tr', 'tt', 'u', 'ul', 'video',
  ],
  ALLOWED_ATTR: [
    'align', 'alt', 'bgcolor', 'border', 'cellpadding', 'cellspacing', 'color', 'colspan', 'dir', 'height', 'href', 'lang', 'rowspan', 'size', 'span', 'src',
    'start', 'title', 'type', 'valign', 'width',
  ],
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
  RETURN_DOM: true,
}

const PICTURE = /\.(avif|bmp|gif|jpe?g|png|webp)$/i

function read(address: string): URL | undefined {
  try {
    return new URL(address, location.href)
  } catch {
    return undefined
  }
}

const isOwn = ({ origin }: URL) => [location.href, ROOT.__URL__, ROOT.CRMIP].some((own) => read(own)?.origin === origin)

/** The server takes orders by address: a tap on such a "link" would delete a record in the reader's name. Files are harmless. */
const isOrder = (link: string) => {
  const url = read(link)
  return url !== undefined && isOwn(url) && (url.search !== '' || !/\.\w+$/.test(url.pathname))
}

/** Whose a picture is. That of a stranger tells him who reads; one of `nobody` must not be asked for. */
function ownerOf(address: string): 'firm' | 'stranger' | 'nobody' {
  const url = read(address)
  if (url?.protocol === 'data:') return 'firm'
  if (!url || !/^https?:$/.test(url.protocol)) return 'nobody'
  if (ROOT.IMAGE_URL && url.href.startsWith(read(ROOT.IMAGE_URL)?.href ?? ' ')) return 'firm'
  if (!isOwn(url)) return 'stranger'
  // Nor may one be an order to the server.
  return PICTURE.test(url.pathname) && !url.search ? 'firm' : 'nobody'
}

/** Markup written by users or mail senders, safe for `v-html`: `MarkupView` shows it, pictures from elsewhere after a tap. */
export function to_trusted(markup: unknown, withStrangers = false): string {
  const body = DOMPurify.sanitize(String(markup ?? ''), MARKUP)!
  for (const link of body.querySelectorAll('a')) {
    if (isOrder(link.getAttribute('href') ?? '')) link.removeAttribute('href')
    // Followed within the app it would take the place of the app, and what was typed there.
    link.target = '_blank'
    link.rel = 'noopener noreferrer'
  }
  for (const player of body.querySelectorAll<HTMLMediaElement>('audio, video')) player.controls = true
  for (const shown of body.querySelectorAll('[src]')) {
    const owner = ownerOf(shown.getAttribute('src')!)
    if (owner === 'firm' || (owner === 'stranger' && withStrangers)) continue
    ;(shown.closest('audio, video') ?? shown).replaceWith(shown.localName === 'img' ? '[图片]' : '[影音]')
  }
  return body.innerHTML
}
