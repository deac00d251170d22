import type { CollaboratorProfile, DownlineNode } from '../../../../common/referrals'

/** The number, within what a rate may be. */
export const clampPercent = (percent: number, ceiling: number): number =>
  Math.min(Math.max(percent, 0), ceiling)

export interface DownlineMember {
  node: DownlineNode
  /** 0 directly below the user. */
  depth: number
  /** The rate of whoever is directly above, which theirs can't exceed. */
  parentPercent: number
}

const downlineChildren = (nodes: DownlineNode[], userId: string) =>
  nodes.filter(({ parentUserId }) => parentUserId === userId)

/** Who is below the user: after each the whole branch below them. */
export function downlineMembers(
  nodes: DownlineNode[],
  { userId, commissionPercent }: Pick<CollaboratorProfile, 'userId' | 'commissionPercent'>,
  depth = 0,
): DownlineMember[] {
  return downlineChildren(nodes, userId).flatMap((node) => [
    { node, depth, parentPercent: commissionPercent },
    ...downlineMembers(nodes, node, depth + 1),
  ])
}
