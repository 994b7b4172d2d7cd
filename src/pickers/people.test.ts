/*
 * Tests the screens on which people are chosen: contacts, mentions and approvers, with the
 * grouping by letter that lists use. The server, the alerts, the menu and the phone's contacts are
 * replaced by mocks, while the page stack and the event bus are real. `open` pushes a page and
 * runs a controller within an effect scope, and the tests then call the screen's methods as its
 * template would. Outcomes are read from the answers, the number of pages left and the calls of
 * the mocks.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { on } from '@/app/events'
import { createStack, type PageStack } from '@/app/stack'
import { layer, root } from '@/app/state'
import type { MenuItem, User } from '@/services/auth'
import { aproUserPickController } from './approver.controller'
import { contactPickController, type ContactPick } from './contact.controller'
import { byLetter } from './letters'
import { contactsPickController, withMentions } from './mention.controller'
import type { MentionQuestion } from './mentions'
import type { PersonRow } from './rows'

type Answer = (url: string, body: Record<string, unknown>) => Promise<unknown>
/**
 * Vitest moves `vi.mock` above the imports, so what its factories use has to be made by
 * `vi.hoisted` or it would not exist yet.
 */
const server = vi.hoisted(() => ({ get: vi.fn<Answer>(), post: vi.fn<Answer>() }))
vi.mock('@/services/http', async (load) => ({ ...(await load<object>()), http: server }))
type Sheet = (title: string, buttons: string[], chosen: (index: number) => void) => void
const told = vi.hoisted(() => ({ showAlert: vi.fn(), openActionSheet: vi.fn<Sheet>(), gotoMenu: vi.fn(), pickContact: vi.fn() }))
vi.mock('@/app/alert', async (load) => ({ ...(await load<object>()), ...told }))
vi.mock('@/navigation/menus', async (load) => ({ ...(await load<object>()), gotoMenu: told.gotoMenu }))
// Replaced as a whole, without loading the real module as the other mocks do.
vi.mock('@/platform/contacts', () => ({ pickContact: told.pickContact }))

let scope: EffectScope
let stack: PageStack
/**
 * The reply stays for later queries too, until a test calls this again.
 */
const rows = (...result: object[]) => server.get.mockResolvedValue({ success: true, result })
const until = (check: () => void) => vi.waitFor(check)

/**
 * The opener's fields lie on a layer between `root` and the screen, as those of the screen below
 * would. The page is pushed first, so that one page on the stack means the screen is still open
 * and none means it has closed.
 */
function open<S extends object>(controller: (screen: S) => void, opener: object = {}): S {
  stack.pushPath('page')
  const screen = layer<S>(Object.assign(layer<object>(root), opener))
  scope.run(() => controller(screen))
  return screen
}

beforeEach(() => {
  // A reset also drops the replies that an earlier test has set, where clearing would remove only
  // the calls.
  vi.resetAllMocks()
  scope = effectScope(true)
  stack = createStack()
  // These fields are shared by all screens, so what one test leaves in them has to be put back
  // here.
  Object.assign(root, { pickNavigator: stack, selectType: 'pickContact', noticePersons: undefined, curPosition: undefined })
  root.user = { org_id: 'O1', postn_id: 'P1' } as User
})
afterEach(() => scope.stop())

// Initials match the start of `enu` whatever its case: 'z' finds both ZW and zs, 'zs' only the
// second. A Chinese character finds nobody, since names are not searched. Without initials the
// letters are in order with '#' last, and 无名, who has no letter, is left out.
test.each<[initials: string, names: string[]]>([
  ['', ['A', '安然', 'Z', '张伟', '赵四', '#', '3号']],
  ['zs', ['Z', '赵四']],
  ['z', ['Z', '张伟', '赵四']],
  ['张', []],
])('people listed for %j', (initials, names) => {
  const people = [
    { name: '张伟', firstLetter: 'Z', enu: 'ZW' }, { name: '安然', firstLetter: 'a', enu: 'AR' },
    { name: '赵四', firstLetter: 'Z', enu: 'zs' }, { name: '3号', firstLetter: '#' }, { name: '无名' },
  ]
  // The list mixes headings, which have a `letter`, with people; both are reduced to one text so
  // that their order can be compared.
  expect(byLetter(people, initials).map((entry) => ('letter' in entry ? entry.letter : entry.name))).toEqual(names)
})

describe('contacts', () => {
  const answers: unknown[] = []
  beforeEach(() => {
    // Emptied in place, because the listener and the tests hold this same array.
    answers.length = 0
    root.ContactCurrentSelectAccntId = 'A1'
    scope.run(() => on('pickContact', (row) => answers.push(row)))
  })

  test('an account without any offers to make one; the only one it then has is answered', async () => {
    rows()
    const screen = open<ContactPick>(contactPickController)
    await until(() => expect(told.openActionSheet).toHaveBeenCalledOnce())
    // The third argument is the sheet's callback, and index 0 stands for its first button. Calling
    // it plays the user's tap.
    told.openActionSheet.mock.lastCall![2](0)
    expect(screen.contactItem).toEqual({ acctId: 'A1', isEffective: 'Y', orgId: 'O1', postnId: 'P1' })
    expect(screen.contactPickNavigator.pages).toMatchObject([{ path: 'html/contact/contact.item' }])

    // The reply changes before the callback runs, so that the reload finds exactly one contact.
    // That one is answered without a tap and the page goes.
    rows({ id: 'C1' })
    root.initContactCallback!()
    await until(() => expect(answers).toEqual([{ id: 'C1' }]))
    expect(stack.pages).toHaveLength(0)
  })

  test('who went back while the list loaded is not asked to make a contact', async () => {
    rows()
    const screen = open<ContactPick>(contactPickController)
    // The mocked reply arrives in a later microtask at the earliest, so the page is already closed
    // when the empty list comes.
    screen.back()
    await until(() => expect(screen.pickPageInfo.endMessage).toBe('无记录'))
    expect(told.openActionSheet).not.toHaveBeenCalled()
  })

  test('with several contacts the new list stays open', async () => {
    rows({ id: 'C1' }, { id: 'C2' })
    const screen = open<ContactPick>(contactPickController)
    screen.addContact()
    told.openActionSheet.mock.lastCall![2](0)
    // The same callback as after a first contact, but two rows leave the choice to the user.
    root.initContactCallback!()
    await until(() => expect(screen.rows()).toHaveLength(2))
    expect(answers).toEqual([])
    // Nobody else's contact is this screen's.
    scope.stop()
    expect(root.initContactCallback).toBeUndefined()
  })

  test('a contact from the phone brings its name and the digits of its number', async () => {
    rows({ id: 'C1' })
    // Of several numbers the first is taken. Its plus sign, spaces and hyphen are dropped and the
    // country code stays, which makes 8613812345678.
    told.pickContact.mockResolvedValue({ name: '王芳', phones: ['+86 138-1234 5678', '110'] })
    const screen = open<ContactPick>(contactPickController)
    screen.addContact()
    told.openActionSheet.mock.lastCall![2](1)
    await until(() => expect(screen.contactItem).toMatchObject({ contactsName: '王芳', mobilePhone: '8613812345678', comments: '来自手机通讯录' }))
  })

  test('nobody is offered as his own superior', async () => {
    root.selectType = 'selectParContact' as never
    root.currentId = 'C1'
    // The reply still contains C1, so the shorter list below shows that the screen drops it
    // itself, besides sending the filter to the server.
    rows({ id: 'C1' }, { id: 'C2' })
    const screen = open<ContactPick>(contactPickController, { contactItem: { id: 'C1' } })
    await until(() => expect(screen.rows()).toEqual([{ id: 'C2' }]))
    expect(server.get.mock.lastCall![1]).toMatchObject({ accntId: 'A1', parContactFilterFlag: 'Y', id: 'C1' })
  })
})

describe('mentions', () => {
  const ZHANG: PersonRow = { id: '1', fatName: '张伟', username: 'ZW' }
  const LI: PersonRow = { id: '2', fatName: '李明', username: 'LM' }
  // Each mention ends with a space, the last one too, so text that follows doesn't run into it.
  const BOTH = '@张伟(1) @李明(2) '

  // The mentions bring their own '@', so the one before the cursor is replaced. At position 2 of
  // 请@看一下 a space is put before them and the rest follows. With position 0 or none the result is
  // the mentions alone.
  test.each<[text: string, position: number | undefined, result: string]>([
    ['请@', 2, `请${BOTH}`],
    ['请@看一下', 2, `请 ${BOTH}看一下`],
    ['请@', undefined, BOTH],
    ['请@', 0, BOTH],
  ])('in %j with the cursor at %j', (text, position, result) => expect(withMentions(text, position, BOTH)).toBe(result))

  async function openFor(pageData: MentionQuestion, opener = {}) {
    rows(ZHANG, LI)
    const screen = open(contactsPickController, { pageData, ...opener })
    // `confirm` works on the people that have arrived, so a test must not go on before both are
    // there.
    await until(() => expect(screen.personPageInfo.list).toHaveLength(2))
    return screen
  }

  test('a follow-up gets the mentions and the notices; without any it keeps its text', async () => {
    const flowUp = { description: '请@' }
    // Position 2 is just behind the '@' of the two characters in the description.
    root.curPosition = 2
    ;(await openFor({ mentionedIn: flowUp })).confirm()
    expect(flowUp.description).toBe('请@')

    root.noticePersons = [ZHANG]
    const screen = await openFor({ mentionedIn: flowUp })
    // 李明 is tapped twice and so ends up not chosen. 张伟 already gets notices, and choosing him must
    // not list him a second time.
    for (const person of [LI, ZHANG, LI]) screen.tap(person)
    screen.confirm()
    expect(flowUp.description).toBe('请@张伟(1) ')
    expect(root.noticePersons).toEqual([ZHANG])
  })

  test('a discussion is told who joined and who left', async () => {
    server.post.mockResolvedValue({ success: true })
    // The cursor must have no effect here: the text of a discussion's members is written anew and
    // not inserted into.
    root.curPosition = 5
    const forumItem = { noticePersons: '@张伟(1) ' }
    const screen = await openFor({ readers: forumItem }, { pickContactsSubmit: true, noteId: 'N1' })
    expect([...screen.chosen.keys()]).toEqual(['1'])
    screen.tap(ZHANG)
    screen.tap(LI)
    screen.confirm()
    expect(forumItem.noticePersons).toBe('@李明(2) ')
    expect(server.post).toHaveBeenCalledWith('/mobile/forum/contactsInsert', { noteId: 'N1', contactId: '2', removeList: ['1'] }, expect.anything())
    await until(() => expect(told.showAlert).toHaveBeenCalledWith('添加成功!'))
  })

  test('a discussion keeps its members when the address book did not come', async () => {
    // With no people loaded, confirming could pass for everybody having left. The text has to stay
    // and nothing may be posted, though the page still closes.
    server.get.mockRejectedValue(new Error())
    const forumItem = { noticePersons: '@张伟(1) ' }
    const screen = open(contactsPickController, { pageData: { readers: forumItem }, pickContactsSubmit: true, noteId: 'N1' })
    await until(() => expect(screen.personPageInfo.endMessage).toBe('无记录'))
    screen.confirm()
    expect([forumItem.noticePersons, server.post.mock.calls, stack.pages.length]).toEqual(['@张伟(1) ', [], 0])
  })
})

describe('approval', () => {
  const submit = async (type: string, chosen: string[]) => {
    // The module to bring up is found among these items, by a code equal to the kind of record.
    root.WORKSPACE_MENU_ITEMS = [{ code: 'opty' } as MenuItem]
    rows({ id: '1', name: '李明' }, { id: '2', name: '钱军' })
    const optyItem = { id: 'OP', userId: '' }
    const screen = open(aproUserPickController, { pageData: { record: optyItem, type, userId: 'U', nodeId: 'N' } })
    // There is one mark and not a set, so each assignment replaces the one before: '1' then '2'
    // leaves '2'.
    for (const id of chosen) screen.pickMaping = id
    await screen.confirm()
    return optyItem
  }

  test('the record goes to the person marked last, and the module comes up', async () => {
    server.post.mockResolvedValue({ success: true })
    const optyItem = await submit('opty', ['1', '2'])
    expect(server.post).toHaveBeenCalledExactlyOnceWith('/mobile/opty/optySubmitUpdate', optyItem, expect.anything())
    // The record itself is changed, from an empty user to the chosen one, and that same object is
    // posted.
    expect(optyItem.userId).toBe('2')
    expect(told.gotoMenu).toHaveBeenCalledWith('opty')
    expect(told.showAlert).toHaveBeenCalledWith('已提交')
  })

  test.each<[string, type: string, chosen: string[], reply: object | undefined, texts: string[]]>([
    ['nobody marked', 'opty', [], undefined, ['请选择您所需要的数据.']],
    ['an unknown kind', 'other', ['1'], undefined, []],
    ['a refusal', 'opty', ['1'], { success: false, message: '已关闭' }, ['提交失败:已关闭']],
    ['no answer', 'opty', ['1'], undefined, ['系统错误！']],
  ])('%s leaves the page open', async (_what, type, chosen, reply, texts) => {
    // Where no reply is given a post fails, which would add the text of the last case. The first
    // two cases therefore also show that nothing was posted.
    if (reply) server.post.mockResolvedValue(reply)
    else server.post.mockRejectedValue(new Error())
    await submit(type, chosen)
    expect(told.showAlert.mock.calls.flat()).toEqual(texts)
    expect(told.gotoMenu).not.toHaveBeenCalled()
    // The page that `open` pushed is still there, so the user can try again.
    expect(stack.pages).toHaveLength(1)
  })
})
