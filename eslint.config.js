/*
 * Builds the lint rules for the app, its tests and the server. The folders of `src` are read when
 * the configuration loads, so a new folder becomes an area without an entry here. Their order then
 * yields one import rule per folder. Where several entries set the same rule for a file, the last
 * one replaces the options of the others, so all import patterns of a folder have to stay together
 * in one entry.
 */
import { readdirSync } from 'node:fs'
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import tseslint from 'typescript-eslint'

// Imports have one direction: each layer may import only from earlier layers. Only src/areas.ts imports all areas.
const shared = ['shell', 'components', 'masterdata', 'kits']
/**
 * `src/areas.ts` is not a directory, so it belongs to no layer and gets no import rule from here.
 */
const areas = readdirSync(new URL('src', import.meta.url), { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !shared.includes(entry.name))
  .map(({ name }) => name)
/**
 * Each shared folder is a layer of its own, in the order above, and all areas together form the
 * last layer.
 */
const layers = [...shared.map((layer) => [layer]), areas]

/**
 * Matches imports that start with `@/` or any number of `../`. For the folder `kits/` it catches
 * `@/kits/x` and `../../kits/x`, but not `./kits/x` or a package.
 */
const noImportsFrom = (folders, rest) => ({
  regex: `^(@/|(\\.\\./)+)(${folders.join('|')})`,
  ...rest,
})

const wholeLibrary = {
  regex: '^vant$',
  allowTypeImports: true,
  message: 'Import from the widget\'s own folder, such as vant/es/dialog: the index loads the whole library.',
}

const importDirection = layers.flatMap((layer, depth) =>
  layer.map((folder) => {
    // For `components` these are `masterdata/`, `kits/`, every area and `areas$`. The slash keeps
    // a name from matching a longer one. For an area only `areas$` is left, so the list is never
    // empty; an empty one would match every `@/` and `../` import.
    const later = [...layers.slice(depth + 1).flat().map((other) => `${other}/`), 'areas$']
    const beside = layer.filter((other) => other !== folder).map((other) => `${other}/`)
    const patterns = [wholeLibrary, noImportsFrom(later, { message: `src/${folder} must not import from later layers.` })]
    // A shared folder has no neighbours in its layer. Without this check, its empty list would
    // forbid all `@/` and `../` imports.
    if (beside.length) {
      patterns.push(noImportsFrom(beside, {
        allowTypeImports: true,
        message: 'Areas open each other by the names of routes and panels. Code that several areas need belongs in a kit.',
      }))
    }
    return { files: [`src/${folder}/**`], rules: { 'no-restricted-imports': ['error', { patterns }] } }
  }),
)

/**
 * Selects one side of a comparison if its name is `id` or ends in `Id`. The three paths cover a
 * plain name (`userId`), a member (`row.userId`) and optional chaining (`row?.userId`), where the
 * member lies one level deeper. `valid` does not match.
 */
const idAt = (side) =>
  `:matches(${['', '.property', '.expression.property'].map((path) => `[${side}${path}.name=/(^id|Id)$/]`).join()})`

export default tseslint.config(
  { ignores: ['dist*/', 'node_modules/', 'test-results/', 'src/components.d.ts'] },
  js.configs.recommended,
  tseslint.configs.recommended,
  vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: tseslint.parser } } },
  {
    // Lets rules recognise `window.alert`.
    languageOptions: { globals: { window: 'readonly' } },
    linterOptions: { reportUnusedDisableDirectives: 'error' },
    rules: {
      // TypeScript checks undefined names.
      'no-undef': 'off',
      'eqeqeq': ['error', 'always', { null: 'ignore' }],
      'max-len': ['error', { code: 130, ignoreUrls: true, ignoreRegExpLiterals: true }],
      'no-restricted-globals': ['error', {
        globals: ['alert', 'confirm', 'prompt'].map((name) => ({ name, message: 'Use src/shell/notice.ts.' })),
        checkGlobalObject: true,
      }],
      'no-restricted-properties': ['error', { property: '$patch', message: 'Assign the fields of a store.' }],
      'no-var': 'error',
      'object-shorthand': 'error',
      'prefer-const': ['error', { destructuring: 'all' }],
      'comma-dangle': ['error', 'always-multiline'],
      'quotes': ['error', 'single', { avoidEscape: true }],
      'semi': ['error', 'never'],
      '@typescript-eslint/consistent-type-imports': ['error', { disallowTypeAnnotations: false }],
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'always' }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      // One word is enough for widgets such as Amount or Avatar.
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/no-v-text-v-html-on-component': 'error',
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/component-api-style': ['error', ['script-setup']],
      'vue/define-emits-declaration': 'error',
      'vue/define-props-declaration': 'error',
      'vue/component-name-in-template-casing': ['error', 'PascalCase', { ignores: ['/^van-/'] }],
      'vue/no-unused-refs': 'error',
      'vue/no-useless-v-bind': 'error',
      'vue/no-useless-mustaches': 'error',
      'vue/prefer-separate-static-class': 'error',
      'vue/prefer-true-attribute-shorthand': 'error',
    },
  },
  ...importDirection,
  {
    files: ['src/**'],
    rules: {
      'no-restricted-syntax': ['error', {
        selector: `BinaryExpression[operator=/^[!=]==$/]${idAt('left')}${idAt('right')}`,
        message: 'Ids arrive as numbers and as texts: compare them with sameId.',
      }],
    },
  },
  {
    files: ['e2e/*.test.ts'],
    rules: {
      'no-restricted-imports': ['error', {
        paths: ['vitest', '@playwright/test'].map((name) => ({
          name, allowTypeImports: true, message: 'Import test and expect from ./app.',
        })),
      }],
    },
  },
  {
    files: ['{src,server}/**/*.test.ts'],
    rules: {
      'no-restricted-properties': ['error', ...['waitFor', 'waitUntil'].map((property) => ({
        object: 'vi', property, message: 'Its timeout of one second is too short for a busy machine: use expect.poll.',
      }))],
    },
  },
  {
    files: ['server/**'],
    rules: {
      'no-restricted-imports': ['error', {
        patterns: [{
          regex: '(^@/|/src/)(?!.*(records|[a-z]Table|docKinds|shell/status)(\\.ts)?$)',
          allowTypeImports: true,
          message: 'The server shares only types, pure tables and status.ts with the app.',
        }],
      }],
    },
  },
)
