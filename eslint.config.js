import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { rooms } from './eslint.rooms.js'

export default ts.config(
  { ignores: ['dist/', 'data/', 'node_modules/'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/essential'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    rules: {
      // The type checker knows the globals better.
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'always' }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
    },
  },
  { files: ['src/**/*.{ts,vue}'], plugins: { house: { rules: { rooms } } }, rules: { 'house/rooms': 'error' } },
  {
    files: ['src/**/*.{ts,vue}'],
    rules: {
      'no-restricted-syntax': ['error', {
        selector: "CallExpression[callee.name='runAction'] Property[key.name='about'] > :matches(ObjectExpression, ArrayExpression)",
        message: 'Made for the request, it is another one at each try: what got no answer would be done twice.',
      }],
    },
  },
  // A class of a page means nothing on another. Looks that several share stand in components/ and styles/.
  { files: ['src/**/*.vue'], ignores: ['src/components/**'], rules: { 'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }] } },
)
