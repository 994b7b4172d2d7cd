import type { OrgRow } from './rows'

/** A branch as it is drawn. `path` tells it from another place of the same organisation. */
export interface Branch {
  id: string
  name: string
  depth: number
  path: string
  hasChildren: boolean
}

interface Node {
  id: string
  pid: string
  name: string
}

/** The user's own organisation is a root whatever lies above it. */
export const nodesOf = (rows: OrgRow[], ownOrgId: string): Node[] =>
  rows.map(({ id, orgName, parentOrgId }) => ({
    id: String(id),
    name: orgName,
    pid: id === ownOrgId ? '0' : String(parentOrgId),
  }))

/** The tree from its roots down, without what lies below a closed branch. */
export function openBranches(nodes: Node[], closed: ReadonlySet<string>): Branch[] {
  const children = new Map<string, Node[]>()
  for (const node of nodes) {
    const siblings = children.get(node.pid)
    if (siblings) siblings.push(node)
    else children.set(node.pid, [node])
  }

  const branches: Branch[] = []
  const grow = (parent: string, above: string[]) => {
    for (const { id, name } of children.get(parent) ?? []) {
      // An organisation that lies below itself ends there.
      if (above.includes(id)) continue
      const line = [...above, id]
      const path = line.join('/')
      const hasChildren = children.has(id)
      branches.push({ id, name, depth: above.length, path, hasChildren })
      if (hasChildren && !closed.has(path)) grow(id, line)
    }
  }
  grow('0', [])
  return branches
}
