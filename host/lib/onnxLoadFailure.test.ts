/*
 * Checks that the reason is found in the cause, beneath an outer error that says nothing of it.
 */
import { expect, test } from 'vitest'
import { classifyOnnxLoadFailure } from './onnxLoadFailure'

/**
 * In a system language other than English, only the path and the error code are left to go by.
 */
const refusal = 'Không tìm thấy. C:\\node_modules'
test.each([
  ['A dynamic link library (DLL) initialization routine failed.', 'vcredist_missing'],
  ['%1 is not a valid Win32 application.', 'binary_corrupt'],
  ["Cannot find module '../bin/onnxruntime_binding.node'", 'binary_missing'],
  [`${refusal}\\bin\\win32\\x64\\a.node ERR_DLOPEN_FAILED`, 'vcredist_missing'],
  [`${refusal}\\sherpa-onnx-win-x64\\a.node ERR_DLOPEN_FAILED`, 'vcredist_missing'],
  ['Protobuf parsing failed.', 'unknown'],
])('knows why models can not be loaded: %s', (message, reason) => {
  const error = new Error('Import failed', { cause: new Error(message) })
  expect(classifyOnnxLoadFailure(error)).toBe(reason)
})
