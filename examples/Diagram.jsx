// The diagram of a record as a React component: <Diagram key={address} address="/records/1" />
// Each record needs a `key` of its own: without one, React goes on showing the first.
// A `ref` gives the page `save()`, for a form that is sent with the diagram.
import { useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { openDiagram } from './openDiagram'

/** @param {{ address: string, readOnly?: boolean, ref?: import('react').Ref<{ save(): Promise<void> }> }} props */
export function Diagram({ address, readOnly = false, ref }) {
  const place = useRef()
  const diagram = useRef()
  const [isUnsaved, setUnsaved] = useState(false)
  const [problem, setProblem] = useState('')
  const show = ({ message }) => setProblem(message)

  // A layout effect ends while the drawing is still in the page.
  useLayoutEffect(() => {
    const onChange = (value) => {
      setUnsaved(value)
      setProblem('')
    }
    diagram.current = openDiagram(place.current, address, { readOnly, onChange, onError: show })
    return () => diagram.current.close()
  }, [address, readOnly])

  useImperativeHandle(ref, () => ({ save: () => diagram.current.save() }), [])

  return (
    <>
      <button type="button" disabled={!isUnsaved} onClick={() => diagram.current.save().catch(show)}>
        Save to the record
      </button>
      <output>{problem || (isUnsaved && 'Not saved yet')}</output>
      <div ref={place} style={{ height: '80vh' }} />
    </>
  )
}
