/*
 * Shows a voice picker button in a sample app for projects with a few, many or no voices. The
 * voices are stored once, when the module loads, so they are in place before a scene renders. A
 * scene then opens the pool path of its project, and Pool takes the project id from that path to
 * set the open project. What the picker adds comes back through onAdd and is printed below it.
 */
import { useParams } from '@tanstack/react-router'
import { useState } from 'react'
import { Scenes } from '../../../gallery/Sample'
import { routesTo, SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { OpenProjectContext } from '../../../project/activeProject'
import { VoicePickerButton } from '../VoicePickerButton'
import { VOICE_SECTIONS } from '../work/voiceJob'
import { upsertVoiceJob } from '../work/voiceJobs'

const TEXTS = [
  'Chị em ơi, chiếc váy hoa này mặc lên là xinh ngay, vải mát, không nhăn, đi làm hay đi chơi đều hợp.',
  'Áo khoác chống nắng bản mới, nhẹ tênh.',
  undefined,
]

/**
 * Kind and text both depend on the index modulo 3, so they go together: 3 gives a "design" voice
 * with the first text, 4 a "clone" with the second and 5 a "clone" without text. Even indexes also
 * get a section.
 */
function storeVoices(projectId: string, count: number) {
  const now = new Date().toISOString()
  // Runs from count down to 1, so "voice-1" is stored last.
  for (let index = count; index > 0; index--) {
    upsertVoiceJob(projectId, {
      id: `voice-${index}`,
      kind: index % 3 === 0 ? 'design' : 'clone',
      status: 'completed',
      charCount: 37 * index,
      createdAt: now,
      updatedAt: now,
      text: TEXTS[index % TEXTS.length],
      section: index % 2 === 0 ? VOICE_SECTIONS[index % VOICE_SECTIONS.length] : undefined,
      localPath: `/voices/voice_${index}.wav`,
    })
  }
}

// Of projects that no other page opens.
storeVoices('v1', 4)
storeVoices('v2', 60)

function Pool() {
  const { projectId: id = '' } = useParams({ strict: false })
  const [added, setAdded] = useState<string[]>([])
  return (
    <HeaderContent title="VoicePickerButton">
      <OpenProjectContext value={{ id, dir: '/shop' }}>
        <VoicePickerButton name="Intro audio" onAdd={setAdded} />
      </OpenProjectContext>
      <output>{added.join(' ')}</output>
    </HeaderContent>
  )
}

/**
 * The routes must include "pool", because the scenes open that path. The picker's scenes differ
 * only in whether "voice-workflow" is also a route.
 */
const withTools = (...tools: string[]) =>
  routesTo(Pool, ...tools.map((tool) => `/projects/$projectId/${tool}`))
const withVoiceTool = withTools('pool', 'voice-workflow')

const SCENES = {
  'A few voices': { projectId: 'v1', screens: withVoiceTool },
  '60 voices': { projectId: 'v2', screens: withVoiceTool },
  'No voice': { projectId: 'v3', screens: withVoiceTool },
  'Without the voice tool': { projectId: 'v3', screens: withTools('pool') },
}

/** The voices that a pool can be filled from. */
export const VoicePage = () => (
  <Scenes scenes={SCENES}>
    {({ projectId, screens }) => (
      <SampleApp
        path={`/projects/${projectId}/pool`}
        screens={screens}
        user={null}
        projects={projects}
      />
    )}
  </Scenes>
)
