import type { Plugin } from 'vite'

/**
 * Codes are enums, whose members have names of their own: `export const { DRAFT, DONE } = ContractStatus`. Taken apart, each of
 * these is a number that the bundler writes where it is used, and nothing is left of the enum.
 */
export const codes = (): Plugin => ({
  name: 'codes',
  apply: 'build',
  enforce: 'pre',
  config: () => ({ oxc: { typescript: { optimizeEnums: true } } }),
  transform: {
    filter: { id: /\/(records|stockKind)\.ts$/ },
    handler: (code) =>
      code.replace(/^export const \{([\w\s,]+)\} = (\w+)$/gm, (_all, names: string, codes: string) =>
        names.match(/\w+/g)!.map((name) => `export const ${name} = ${codes}.${name}`).join('\n')),
  },
})
