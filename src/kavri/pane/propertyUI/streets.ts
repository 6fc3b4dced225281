/*
 * Registers the pages for streets, their selectable parts and free-standing markings under the
 * names that shapes return from getPropertyUI. It exports nothing: importing it fills the
 * registry, which has to happen before these names are looked up. The order of the arguments is
 * the order of the tabs, so a street shows its lanes first and its size last.
 */
import {
  CrosswalkSizePropertyPage,
  CrosswalkStylePropertyPage,
  FreeStripeSectionStylePropertyPage,
  FreeStripeStylePropertyPage,
  ParkingStallSizePropertyPage,
  ParkingStallStylePropertyPage,
} from './markingPages'
import { definePropertyUI } from './registry'
import { ArcSizePropertyPage } from './sizePages'
import {
  CurbReturnStylePropertyPage,
  DividerStylePropertyPage,
  IntersectionStylePropertyPage,
  LanePropertyPage,
  LaneStylePropertyPage,
  ShoulderStylePropertyPage,
  StreetSizePropertyPage,
  StreetStylePropertyPage,
  StreetTransitionStylePropertyPage,
  StripeSectionStylePropertyPage,
  StripeStylePropertyPage,
  TransitionLaneStylePropertyPage,
} from './streetPages'
import { TextPropertyPage } from './textPages'

// Streets and what can be selected in them
definePropertyUI(
  'StreetPropertyUI',
  LanePropertyPage,
  StreetStylePropertyPage,
  TextPropertyPage,
  StreetSizePropertyPage,
)
// The parts of a street have one page each and therefore show no tabs, which is why several of
// those pages go without a topic or title.
definePropertyUI('LanePropertyUI', LaneStylePropertyPage)
definePropertyUI('DividerPropertyUI', DividerStylePropertyPage)
definePropertyUI('ShoulderPropertyUI', ShoulderStylePropertyPage)
definePropertyUI('IntersectionPropertyUI', IntersectionStylePropertyPage)
definePropertyUI('StripePropertyUI', StripeStylePropertyPage)
definePropertyUI('StripeSectionPropertyUI', StripeSectionStylePropertyPage)
definePropertyUI('StreetTransitionPropertyUI', StreetTransitionStylePropertyPage)
definePropertyUI('TransitionLanePropertyUI', TransitionLaneStylePropertyPage)
definePropertyUI('CurbReturnPropertyUI', CurbReturnStylePropertyPage)

// Markings that stand by themselves
definePropertyUI(
  'CrosswalkPropertyUI',
  CrosswalkStylePropertyPage,
  CrosswalkSizePropertyPage,
  TextPropertyPage,
)
// A free stripe shares the size page of arcs, with its chord, ordinate and radius. The stripe of
// several segments gets the same style page but no size page.
definePropertyUI('FreeStripePropertyUI', FreeStripeStylePropertyPage, ArcSizePropertyPage)
definePropertyUI('FreeStripeMultiSegmentPropertyUI', FreeStripeStylePropertyPage)
definePropertyUI('FreeStripeSectionPropertyUI', FreeStripeSectionStylePropertyPage)
definePropertyUI('ParkingStallPropertyUI', ParkingStallStylePropertyPage, ParkingStallSizePropertyPage)
