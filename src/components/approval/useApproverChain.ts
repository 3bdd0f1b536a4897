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

/** Debounces the request, since amounts are typed digit by digit. */
const DEBOUNCE = 300

/** Which approval flow applies, and what the submitter can change. */
export interface ChainSettings {
  kind: DocKindName
  /** Puts copy recipients added by the submitter before those of the flow, and removes duplicates. */
  addedFirst?: boolean
  /** Keeps all copy recipients of a stored document, as if the submitter had added them. */
  keepsCopies?: boolean
  /** Lets the submitter add people even if the company has turned that off. */
  alwaysAdds?: boolean
  /** No approvers can be added, but copy recipients can be freely added and removed. */
  fixedApprovers?: boolean
  /** Saves drafts with only the copy recipients added by the submitter, not those of the flow. */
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
const emptyChain = (): Chain => ({ flowId: '', approvers: [], copies: [] })

/**
 * The approvers and copy recipients of the document in an editor. `keys` returns the fields that the flow depends on besides the
 * kind of document, or nothing while they are unknown. The chain is requested again whenever they change.
 */
export function useApproverChain(
  { kind, addedFirst, keepsCopies, alwaysAdds, fixedApprovers, savesOwnCopies, noCopies }: ChainSettings,
  keys: () => object | undefined | false = () => ({}),
) {
  const chain = ref(emptyChain())
  /** The server's message if it returned no chain. */
  const message = ref('')
  const asking = ref(false)
  /** True if the last request got no answer: the people shown then belong to older values. */
  let stale = false
  const latest = onlyLatest()
  let pending: Promise<void> | undefined
  /** Serialized `keys` of the last request. */
  let lastKeys = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Slots of the last flow that had some, to restore their people if that flow applies again. */
  let slots: Approver[] = []

  async function request(body: object) {
    asking.value = true
    const question = { category: docKinds[kind].category, ...body }
    const answer = await latest(call<FlowAnswer>('/api/sys/getVerifierAndCCList', question, { quiet: true }))
    if (!answer) return
    asking.value = false
    stale = answer.status === 0
    message.value = answer.status === 200 ? '' : answer.message
    if (stale) return
    const currentSlots = chain.value.approvers.filter(isSlot)
    if (currentSlots.length) slots = currentSlots
    const previous = { ...chain.value, approvers: [...chain.value.approvers, ...slots] }
    chain.value = merged(previous, answer.status === 200 ? (recordOf(answer.data) ?? {}) : {}, addedFirst)
  }

  function ask() {
    clearTimeout(timer)
    timer = undefined
    const body = keys()
    if (!body) return
    lastKeys = currentKeys.value
    pending = request(body)
  }

  function askDebounced() {
    clearTimeout(timer)
    timer = setTimeout(ask, DEBOUNCE)
  }

  const currentKeys = computed(() => JSON.stringify(keys() || null))
  watch(currentKeys, () => currentKeys.value !== lastKeys && (lastKeys ? askDebounced() : ask()), { immediate: true })
  let closed = false
  onScopeDispose(() => {
    closed = true
    clearTimeout(timer)
  })

  async function settled() {
    // Once the form has been closed, `latest` ignores the answer, and `asking` stays true.
    while (!closed && (asking.value || timer !== undefined || (keys() && currentKeys.value !== lastKeys))) {
      if (timer !== undefined || currentKeys.value !== lastKeys) ask()
      await pending
    }
  }

  return reactive({
    people: chain,
    message,
    asking,
    alwaysAdds,
    fixedApprovers,
    noCopies,

    /** Requests the chain again and shows the server's message, if there is one. */
    async refresh() {
      ask()
      await settled()
      toast(message.value)
    },

    /** Waits for pending requests. Returns false if the people are stale or the form was closed: do not send it then. */
    async ready() {
      await settled()
      if (stale) {
        ask()
        await settled()
      }
      if (stale) toast(message.value)
      return !stale && !closed
    },

    /** Restores the people that the submitter chose for a stored document; without an argument, removes all people. */
    takeOver(stored: StoredChain = {}) {
      chain.value = choicesOf(stored, keepsCopies)
      askDebounced()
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

    /** If the flow was never requested, `flowId` is left out. */
    workflowInfo(submit = true) {
      const copies = noCopies ? [] : chain.value.copies
      const info = workflowInfo({ ...chain.value, copies: savesOwnCopies && !submit ? added(copies) : copies })
      return lastKeys ? info : { ...info, flowId: undefined }
    },

    /** The submitter's choices, to detect unsaved changes. */
    choices: () => ownChoices(chain.value),
  })
}

export type ApproverChain = ReturnType<typeof useApproverChain>
