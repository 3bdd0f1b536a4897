import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { docKinds, type DocKindName } from '@/shell/docKinds'
import { call, recordOf } from '@/shell/http'
import { onlyLatest } from '@/shell/latest'
import { toast } from '@/shell/notice'
import { sameId } from '@/shell/session'
import { settings } from '@/shell/settings'
import {
  added, choicesOf, isSlot, merged, ownChoices, workflowInfo,
  type Approver, type Chain, type CopyRecipient, type FlowAnswer, type StoredChain,
} from './chain'

/** Amounts are typed digit by digit: the chain is asked for once the value rests. */
const PAUSE = 300

/** Whose flow chooses the approvers, and what the submitter can change about them. */
export interface ChainSettings {
  kind: DocKindName
  /** Copy recipients whom the submitter added stand before those of the flow, and nobody stands there twice. */
  addedFirst?: boolean
  /** The copy recipients that a stored document got from its flow stay as if the submitter had added them. */
  keepsCopies?: boolean
  /** People can be added also where the company leaves them to the flow. */
  alwaysAdds?: boolean
  /** Nobody can be added to the approvers, while the copy recipients are all the submitter's to choose. */
  fixedApprovers?: boolean
  /** A draft is saved with the copy recipients whom the submitter added, without those of the flow. */
  savesOwnCopies?: boolean
  /** The document has no copy recipients. */
  noCopies?: boolean
}

interface Person {
  userId: number | string
  realName: string
  imgUrl?: string | null
}

const asAdded = ({ userId, realName, imgUrl }: Person): CopyRecipient => ({ userId, realName, imgUrl, delete: false })
const nobody = (): Chain => ({ flowId: '', approvers: [], copies: [] })

/**
 * The approvers and copy recipients of the document in an editor. `keys` gives what the choice of the flow depends on
 * besides its kind, or nothing while that is not known yet; the chain follows whenever it changes.
 */
export function useApproverChain(
  { kind, addedFirst, keepsCopies, alwaysAdds, fixedApprovers, savesOwnCopies, noCopies }: ChainSettings,
  keys: () => object | undefined | false = () => ({}),
) {
  const chain = ref(nobody())
  /** Why the server named no chain. */
  const message = ref('')
  const asking = ref(false)
  /** The newest request got no answer, so that the people shown belong to older values. */
  let missed = false
  const latest = onlyLatest()
  let answered: Promise<void> | undefined
  /** What the chain was last asked for. */
  let asked = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  /** A flow that comes back finds its slots as they were filled. */
  let slots: Approver[] = []

  async function request(body: object) {
    asking.value = true
    const question = { category: docKinds[kind].category, ...body }
    const answer = await latest(call<FlowAnswer>('/api/sys/getVerifierAndCCList', question, { quiet: true }))
    if (!answer) return
    asking.value = false
    missed = answer.status === 0
    message.value = answer.status === 200 ? '' : answer.message
    if (missed) return
    const filled = chain.value.approvers.filter(isSlot)
    if (filled.length) slots = filled
    const known = { ...chain.value, approvers: [...chain.value.approvers, ...slots] }
    chain.value = merged(known, answer.status === 200 ? (recordOf(answer.data) ?? {}) : {}, addedFirst)
  }

  function ask() {
    clearTimeout(timer)
    timer = undefined
    const body = keys()
    if (!body) return
    asked = wanted.value
    answered = request(body)
  }

  function askSoon() {
    clearTimeout(timer)
    timer = setTimeout(ask, PAUSE)
  }

  const wanted = computed(() => JSON.stringify(keys() || null))
  watch(wanted, () => wanted.value !== asked && (asked ? askSoon() : ask()), { immediate: true })
  onScopeDispose(() => clearTimeout(timer))

  async function settled() {
    while (asking.value || timer !== undefined || (keys() && wanted.value !== asked)) {
      if (timer !== undefined || wanted.value !== asked) ask()
      await answered
    }
  }

  return reactive({
    people: chain,
    message,
    asking,
    alwaysAdds,
    fixedApprovers,
    noCopies,

    /** The submitter asks again and hears what is wrong. */
    async refresh() {
      ask()
      await settled()
      toast(message.value)
    },

    /** Whether the people shown are those for the latest values; a document travels only then. */
    async ready() {
      await settled()
      if (missed) {
        ask()
        await settled()
      }
      if (missed) toast(message.value)
      return !missed
    },

    /** Takes up the people of a stored document; a copy begins without any. */
    takeOver(stored: StoredChain = {}) {
      chain.value = choicesOf(stored, keepsCopies)
      askSoon()
    },

    addApprovers(people: Person[]) {
      chain.value.approvers.push(...people.map(asAdded))
    },

    addCopies(people: Person[]) {
      const { copies } = chain.value
      copies.push(...people.map(asAdded).filter(({ userId }) => !copies.some((one) => sameId(one.userId, userId))))
    },

    fillSlot(slot: Approver, people: Person[]) {
      for (const one of chain.value.approvers) {
        if (!isSlot(one) || !sameId(one.verifierId, slot.verifierId)) continue
        one.realName = people.map(({ realName }) => realName)
        one.userList = people.map(({ userId }) => userId)
        one.imgUrl = people.length ? settings.approversPicture : ''
      }
    },

    remove(person: CopyRecipient) {
      const { approvers, copies } = chain.value
      chain.value.approvers = approvers.filter((one) => one !== person)
      chain.value.copies = copies.filter((one) => one !== person)
    },

    /** Where no flow is asked for, none is named. */
    workflowInfo(submit = true) {
      const copies = noCopies ? [] : chain.value.copies
      const info = workflowInfo({ ...chain.value, copies: savesOwnCopies && !submit ? added(copies) : copies })
      return asked ? info : { ...info, flowId: undefined }
    },

    /** What the submitter has chosen himself. */
    choices: () => ownChoices(chain.value),
  })
}

export type ApproverChain = ReturnType<typeof useApproverChain>
