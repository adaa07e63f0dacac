/*
 * Checks the unit: exactly 1024 stays in KB/s, only more becomes MB/s.
 */
import { expect, test } from 'vitest'
import { netSpeedText } from './net-speed'

test.each([[2048, '2.00MB/s'], [1024, '1024KB/s'], [512, '512KB/s']])('%i KB/s reads %s', (speed, text) => expect(netSpeedText(speed)).toBe(text))
