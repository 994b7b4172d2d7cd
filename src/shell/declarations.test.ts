/*
 * Reads the sources under src and collects the members they add to three shared interfaces, then
 * checks that no name is declared twice and that the declared pages can be found. The collecting
 * runs while the module loads, because the tests need its results. Importing the routes is what
 * lets findPage know the pages.
 */
import { readdirSync, readFileSync } from 'node:fs'
import ts from 'typescript'
import { expect, test } from 'vitest'
import { findPage } from '@/app/pages'
import './routes'

interface Declared {
  name: string
  file: string
}

/** What the files add to the interfaces that all of them share, by interface. */
const declared: Record<string, Declared[]> = { Shared: [], AppEvents: [], Pages: [] }

for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' })) {
  if (!/\.(ts|vue)$/.test(file) || /\.test\.ts$/.test(file)) continue
  const text = readFileSync(`src/${file}`, 'utf8')
  // A quick look at the text spares parsing files that can't matter.
  if (!/interface (Shared|AppEvents|Pages)\b/.test(text)) continue
  const script = file.endsWith('.vue') ? [...text.matchAll(/<script[^>]*>([^]*?)<\/script>/g)].map(([, code]) => code).join('\n') : text
  const visit = (node: ts.Node): void => {
    if (ts.isInterfaceDeclaration(node)) {
      // Interfaces with other names have no list in `declared` and are passed over.
      for (const { name } of node.members) if (name) declared[node.name.text]?.push({ name: name.getText().replace(/'/g, ''), file })
    }
    ts.forEachChild(node, visit)
  }
  visit(ts.createSourceFile(file, script, ts.ScriptTarget.Latest, true))
}

test.each(Object.keys(declared))('every name in %s has one owner', (kind) => {
  const names = declared[kind]!.map(({ name }) => name)
  // Keeps a scan that found next to nothing from passing as free of duplicates.
  expect(names.length).toBeGreaterThan(10)
  expect(declared[kind]!.filter(({ name }, at) => names.indexOf(name) !== at)).toEqual([])
})

test('every page that can be opened has its screen', () => {
  // The login page lists its own.
  const pages = declared.Pages!.filter(({ file }) => !file.startsWith('login'))
  expect(pages.filter((page) => !findPage(page.name))).toEqual([])
})
