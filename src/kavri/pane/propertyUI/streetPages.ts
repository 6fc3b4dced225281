/*
 * Defines the pages for streets and for the parts that can be selected in them, such as lanes,
 * dividers, intersections and stripes. The rows are put together from a few shared cells, so a
 * change to one of these shows on several pages. Most of the logic sits in the afterWalk handlers,
 * which look at the agents of the selected shapes and then disable or relabel controls that do not
 * suit them. Operations that an agent may lack are called through ask.
 */
import { nls } from '../../nls'
import { kvrMeta, surfaceType } from '../../tenum'
import { ask } from '../../widget/adapters'
import { group, item } from './cells'
import { agentsOf, ColorTransparencyPropertyGroup } from './groups'
import { section } from './Section'
import { dashes, disableMissingLengths, pattern } from './stripeRows'

const style = { topic: 'Style', title: 'stylePageTitle' } as const

export const LanePropertyPage = section({
  topic: 'Lane',
  title: 'lanesPageTitle',
  rows: [
    {
      laneCountSelector: item('LaneCountSelector', { label: 'lanes' }),
      laneWidthSelector: item('LaneWidthSelector', { label: 'defaultLaneWidth', gap: 'small' }),
    },
    { laneDividerSelector: item('LaneDividerSelector', { label: 'divider' }) },
  ],
  /** Only pavement can be divided. */
  afterWalk({ laneDividerSelector }, getters) {
    // One shape with a known surface other than paved disables the divider for the whole
    // selection. A shape that tells no surface does not count against it.
    const surfaces = agentsOf(getters).map((agent) => agent.getMetadata(kvrMeta.surfaceType))
    laneDividerSelector.disabled = surfaces.some((surface) => surface && surface !== surfaceType.paved)
  },
})

export const StreetStylePropertyPage = section({
  ...style,
  rows: [
    {
      streetPrimaryColorSelector: item('StreetPrimaryColorSelector', { label: 'stripeColor' }),
      streetSurfaceTypeSelector: item('StreetSurfaceTypeSelector', { label: 'surfaceType', gap: 'wide' }),
    },
  ],
  // The surface can be changed for one street at a time; the field is enabled again as soon as a
  // single shape is selected.
  onChange({ streetSurfaceTypeSelector }, severalShapes) {
    streetSurfaceTypeSelector.disabled = severalShapes
  },
})

/** Streets that run in a circle grow and shrink as a whole. */
export const StreetSizePropertyPage = section({
  topic: 'Size',
  title: 'sizePageTitle',
  rows: [
    {
      streetClosedPathInflateButton: item('StreetClosedPathInflateButton'),
      streetClosedPathDeflateButton: item('StreetClosedPathDeflateButton'),
    },
  ],
  // The comparison with true shuts out agents that do not answer at all. A single open street in
  // the selection is enough to take the page away, since every agent has to agree.
  isFor: (getters) => agentsOf(getters).every((agent) => ask(agent, 'hasClosedShapeProfile') === true),
})

const width = { StreetRegionWidthSelector: item('StreetRegionWidthSelector', { label: 'width' }) }
const fill = { colorTransparencyPropertyGroup: group(ColorTransparencyPropertyGroup) }
const direction = { directionOfTravelSelector: item('DirectionOfTravelSelector') }
/**
 * Spread into a row of its own, so that the transition lane can offer the direction without the
 * button that removes a lane.
 */
const directionAndRemoval = { ...direction, laneDeleteButton: item('LaneDeleteButton') }

export const LaneStylePropertyPage = section({
  rows: [width, fill, directionAndRemoval],
  /** A street keeps its last lane. */
  afterWalk({ laneDeleteButton }, getters) {
    // The last selected agent decides: with a lane count of 1 the button is disabled, with 2 it
    // can be used. At least one agent must be there, as the exclamation mark takes for granted.
    laneDeleteButton.disabled = ask(agentsOf(getters).at(-1)!, 'getLaneCount') === 1
  },
})

export const ShoulderStylePropertyPage = section({ rows: [width, fill, directionAndRemoval] })

export const DividerStylePropertyPage = section({
  rows: [
    width,
    { laneDividerSelector: item('DividerTypeSelector', { label: 'type' }) },
    fill,
    directionAndRemoval,
  ],
})

export const TransitionLaneStylePropertyPage = section({ rows: [fill, direction] })

/** What a street tells of its selected intersection area. */
interface SelectedIntersection {
  isOverpass: boolean
  isUnderpass: boolean
  /**
   * True while the stripes are hidden, which is why the button then offers to show them.
   */
  suppressStripes: boolean
  canBeOverpass: boolean
}

export const IntersectionStylePropertyPage = section({
  rows: [
    {
      showInteriorStripesButton: item('ShowInteriorStripesButton'),
      overpassButton: item('OverpassButton'),
    },
  ],
  afterWalk({ showInteriorStripesButton, overpassButton }, getters) {
    // An agent without a selected intersection adds an empty list, which flatMap drops, while an
    // area is kept as one entry. Among several areas the last one sets the buttons.
    const areas = agentsOf(getters).flatMap(
      (agent) => (ask(agent, 'getSelectedIntersectionInfo') ?? []) as SelectedIntersection,
    )
    const area = areas.at(-1)
    // Without an area the buttons keep the state and labels they had.
    if (!area) return
    const { core } = nls
    overpassButton.disabled = !area.canBeOverpass
    overpassButton.label = area.isOverpass ? core.removeOverpass : core.makeOverpass
    // The stripes button is disabled at an overpass as well as at an underpass, yet its label
    // still follows suppressStripes.
    showInteriorStripesButton.disabled = area.isOverpass || area.isUnderpass
    showInteriorStripesButton.label = area.suppressStripes
      ? core.interiorStripesShow
      : core.interiorStripesHide
  },
})

/**
 * The second colour selector goes without a label because it stands right beside the width. The
 * handler comes with the shared rows and works on their length fields.
 */
export const StripeStylePropertyPage = section({
  ...style,
  rows: [
    {
      ...pattern,
      stripeWidthSelector: item('StripeWidthSelector', { label: 'width', gap: 'wide' }),
      primaryColorSelector: item('StreetPrimaryColorSelector', { gap: 'small' }),
    },
    dashes,
  ],
  afterWalk: disableMissingLengths,
})

/**
 * A section offers the pattern and dashes, but neither width nor colour, which are set on the page
 * of the whole stripe.
 */
export const StripeSectionStylePropertyPage = section({
  ...style,
  rows: [pattern, dashes],
  afterWalk: disableMissingLengths,
})

export const StreetTransitionStylePropertyPage = section({
  ...style,
  rows: [
    {
      streetPrimaryColorSelector: item('StreetPrimaryColorSelector', { label: 'stripeColor' }),
      streetTransitionTypeSelector: item('StreetTransitionTypeSelector', {
        label: 'transitionType',
        gap: 'wide',
      }),
    },
  ],
})

/**
 * The checkbox is worded as hiding, through boundLabel, although the item itself is named for
 * showing.
 */
export const CurbReturnStylePropertyPage = section({
  ...style,
  rows: [{ showCurbReturnSelector: item('ShowCurbReturnSelector', { boundLabel: 'hideCurbReturn' }) }],
})
