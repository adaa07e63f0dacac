/*
 * Mounts the two pickers in a made-up page and checks what their confirming button hands back.
 * `draw` replaces the whole document and returns the properties, which a test may change after
 * mounting, and what the component exposes. `press` taps a button by its text and waits for the
 * redraw, so that the next step sees the new state.
 */
import { createApp, h, nextTick, reactive, ref, type Component } from 'vue'
import { expect, test, vi } from 'vitest'
import { installPages } from '@/runtime'
import type { OpenedPage } from '@/runtime/pages/opened-page'
import { OPENED_PAGE } from '@/runtime/pages/use-page'
import BottomModal from './BottomModal.vue'
import MainButton from './MainButton.vue'
import PageFoot from './PageFoot.vue'
import SimpleAddress from './SimpleAddress.vue'

installPages([])

/** Draws a component in a page, with properties that the page can change. */
function draw<Exposed>(component: Component, props: Record<string, unknown>): { props: Record<string, unknown>; exposed: Exposed } {
  document.body.innerHTML = '<div id="app"></div><div id="layers-1"></div>'
  // Reactive and spread anew in each render, so a property set later redraws the component, even
  // one that wasn't there at first, such as `pickerValueDefault`.
  const given = reactive(props)
  const exposed = ref()
  createApp({ render: () => h(component, { ...given, ref: exposed }) })
    .provide(OPENED_PAGE, { id: 1, definition: { tab: false } } as OpenedPage)
    .component('MainButton', MainButton)
    .component('PageFoot', PageFoot)
    .mount('#app')
  // Mounting is synchronous, so the reference to the component is already filled here.
  return { props: given, exposed: exposed.value }
}

async function press(text: string): Promise<void> {
  const buttons = Array.from(document.querySelectorAll<HTMLElement>('button, [role="button"]'))
  // The whole trimmed text has to match, not a part of it; without such a button the test fails
  // here with a TypeError.
  buttons.find((button) => button.textContent?.trim() === text)!.click()
  await nextTick()
}

const levels = [{ value: 1, label: '不限' }, { value: 2, label: '基础' }, { value: 3, label: '提高' }]

// Without a default the first entry counts. The string '2' finds the entry with the number 2, and
// 9, which no entry has, falls back to the first.
test.each([
  { list: levels, chosen: levels[0] },
  { list: levels, defaultValue: 3, chosen: levels[2] },
  { list: levels, defaultValue: '2', chosen: levels[1] },
  { list: levels, defaultValue: 9, chosen: levels[0] },
])('a list opened with $defaultValue gives $chosen when nothing is tapped', async ({ chosen, ...props }) => {
  // `chosen` was taken out of the row above, so the component is not given the expected answer as
  // a property.
  const onBottomModalSure = vi.fn()
  draw(BottomModal, { ...props, onBottomModalSure })
  await press('确定')
  expect(onBottomModalSure.mock.calls).toEqual([[chosen]])
})

test('what was tapped stays, whatever the page hands over later', async () => {
  const onBottomModalSure = vi.fn()
  const { props } = draw(BottomModal, { list: levels, defaultValue: 1, onBottomModalSure })
  await press('提高')
  // The default moves to 2 after a tap on 3; the answer must still be the entry with 3.
  props.defaultValue = 2
  await nextTick()
  await press('确定')
  expect(onBottomModalSure.mock.calls).toEqual([[levels[2]]])
})

test('the region picker opens on a known region, and its cities follow the province', async () => {
  const onOnConfirm = vi.fn()
  const { props, exposed: picker } = draw<InstanceType<typeof SimpleAddress>>(SimpleAddress, { onOnConfirm })
  // The picker is opened by positions, not names, so the names are first turned into their
  // indexes.
  props.pickerValueDefault = (await picker.queryIndex(['湖南省', '长沙市', '岳麓区'], 'label')).index
  // The same picker is opened twice. The first round confirms the known region untouched; the
  // second taps only a province and a city, and the district must then be the first of that city,
  // no longer one of the former province.
  for (const taps of [[], ['湖北省', '黄石市']]) {
    await picker.open()
    await nextTick()
    for (const name of taps) await press(name)
    await press('确定')
    await nextTick()
  }
  expect(onOnConfirm.mock.calls).toEqual([
    [{ label: '湖南省-长沙市-岳麓区', value: '430104', names: ['湖南省', '长沙市', '岳麓区'] }],
    [{ label: '湖北省-黄石市-黄石港区', value: '420202', names: ['湖北省', '黄石市', '黄石港区'] }],
  ])
})
