import { NotAvailable } from './phone'

// The receipt printer that a driver carries. It places every element at its own point of the page, y growing downwards.

export interface PrintText {
  type: 'input_text'
  text: string
  x_start: number
  y_start: number
  width: number
  height: number
  /** 2 for the text, 3 and 4 for what stands out. */
  font_size: number
  is_bold?: boolean
}

/** A rule across the page. */
export interface PrintLine {
  type: 'line'
  x_start: number
  y_start: number
  is_dashed?: boolean
}

export type PrintElement = PrintText | PrintLine

export interface PrintPage {
  height: number
  /** The printer's own where none is given. */
  width?: number
  /** Advances to the next sheet. */
  skipToNextPart: boolean
  /** Upright. */
  printInVertical: boolean
}

interface Printer {
  printEntity: Partial<PrintPage> & {
    print(elements: PrintElement[], done: () => void, failed: (reason: string) => void): void
  }
}

/** Ends once the printer has done it. Fails with the printer's own text, or as `NotAvailable` where there is none. */
export async function print(elements: PrintElement[], page: PrintPage): Promise<void> {
  const printer = (globalThis as { QRPrinter?: Printer }).QRPrinter
  if (!printer) throw new NotAvailable('QRPrinter')
  Object.assign(printer.printEntity, page)
  await new Promise<void>((done, failed) => {
    printer.printEntity.print(elements, () => done(), (reason) => failed(new Error(reason)))
  })
}
