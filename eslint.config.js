/*
 * Builds the project's lint rules from shared sets, followed by its own. Later entries override
 * earlier ones for the files they match, so prettier comes after the sets whose formatting rules
 * it turns off, and the exemptions come last.
 */
import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/**
 * Makes one entry per property for `no-restricted-properties`. As no object is named, the ban
 * holds for that property on any object.
 */
const markupSinks = ['innerHTML', 'outerHTML', 'insertAdjacentHTML'].map((property) => ({
  property,
  message: 'Markup reaches the page only through src/ui/markup.',
}))

/**
 * Tests and the markup folder may touch raw markup, and plain JavaScript files go without the
 * rules that need type information.
 */
export default ts.config(
  { ignores: ['dist', 'android', '.cache'] },
  js.configs.recommended,
  ts.configs.strictTypeChecked,
  vue.configs['flat/recommended'],
  prettier,
  {
    languageOptions: {
      parserOptions: {
        parser: ts.parser,
        project: './tsconfig.json',
        tsconfigRootDir: import.meta.dirname,
        extraFileExtensions: ['.vue'],
      },
    },
    rules: {
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      // The type checker already knows every global.
      'no-undef': 'off',
      'no-restricted-properties': ['error', ...markupSinks],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      '@typescript-eslint/no-confusing-void-expression': ['error', { ignoreArrowShorthand: true }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
      '@typescript-eslint/restrict-template-expressions': ['error', { allowNumber: true }],
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/component-api-style': ['error', ['script-setup']],
      'vue/no-v-html': 'error',
      'vue/require-default-prop': 'off',
    },
  },
  {
    files: ['src/ui/markup/**', '**/*.test.ts', 'e2e/**'],
    rules: { 'no-restricted-properties': 'off', 'vue/no-v-html': 'off' },
  },
  { files: ['**/*.js', '**/*.cjs'], extends: [ts.configs.disableTypeChecked] },
)
