import { expect, test, vi } from 'vitest'
import { checkAndCreateDir } from './files'

const made: string[] = []
vi.stubGlobal('phone', {
  async createFolder(parent: string, name: string) {
    const path = `${parent.replace(/\/$/, '')}/${name}`
    if (name === 'full') throw { code: 'QUOTA_EXCEEDED_ERR' }
    if (path === '/app/a' || made.includes(path)) throw { code: 'PATH_EXISTS_ERR' }
    made.push(path)
    return path
  },
})

test('folders are made below those that are there already', async () => {
  expect(await checkAndCreateDir('/app/', 'a/b/c')).toBe('/app/a/b/c')
  expect(made).toEqual(['/app/a/b', '/app/a/b/c'])
  // Only the code for an existing folder is passed over; any other ends the walk before `c`.
  await expect(checkAndCreateDir('/app/', 'a/full/c')).rejects.toEqual({ code: 'QUOTA_EXCEEDED_ERR' })
})
