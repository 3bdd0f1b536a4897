/*
 * Runs `companyAccounts` on a stubbed `fetch`, so the answer passes through the request code and
 * `listOf` before `accountText` formats it.
 */
import { expect, test, vi } from 'vitest'
import { listOf } from '@/shell/http'
import { accountText, companyAccounts, type OpenAccount } from './api'

test('accounts show no balance, rather than 0.00, to users who may not see it', async () => {
  // A balance of 0 is still a visible one and keeps its brackets.
  const list = [{ accountName: '基本户', amount: null }, { accountName: '一般户', amount: 0 }, { accountName: '现金', amount: 1200.5 }]
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ status: 200, message: '', data: { list } })))
  const accounts = listOf<OpenAccount>(await companyAccounts())
  expect(accounts.map(accountText)).toEqual(['基本户', '一般户(0.00)', '现金(1,200.50)'])
})
