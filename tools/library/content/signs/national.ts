/** What single countries have of their own. */
import { folder } from '../../catalog'
import {
  arrow,
  BLACK,
  blob,
  circle,
  type Drawing,
  flippedX,
  merged,
  moved,
  polygon,
  rect,
  rod,
  scaled,
  turned,
  WHITE,
} from '../../figures'
import { icon } from '../../parts/icons'
import { lettering, letters } from '../../parts/letters'
import { BLUE, cross, ORANGE, octagon, PLAIN, RED } from '../../parts/plates'
import { heightLimit, overtaking, zone } from './international'
import { circulation, fitted, oncoming, uTurn, worker } from './marks'
import { blueDisc, DISC, danger, discText, redRing, sign, standing, struck, triangle } from './sign'
import { yellowChevron } from './warnings'

/**
 * Traffic keeps left here, so marks drawn for driving on the right are mirrored: the roundabout
 * arrows then run clockwise, and oncoming traffic passes on the other side. The height limit gets
 * an empty listing, as the folder already states the region.
 */
export const greatBritain = folder(
  'Great Britain',
  { region: 'GB' },
  sign('Give Way, UK', PLAIN, [triangle(-90), moved(lettering(3.8, 5, 14, BLACK, 'GIVE', 'WAY'), 0, 2.2)]),
  sign('National Speed Limit', PLAIN, [circle(0, 0, DISC), turned(rect(0, 0, 22.4, 5, 0, BLACK), 45)]),
  sign('20 Zone', PLAIN, zone('20', 'ZONE')),
  sign('No Overtaking, UK', PLAIN, redRing(flippedX(overtaking))),
  heightLimit('Height Limit, Feet', `14'-6"`, {}),
  sign('Mini-Roundabout', BLUE, blueDisc(flippedX(scaled(circulation(WHITE), 0.9)))),
  danger('Roundabout Ahead, UK', standing(flippedX(circulation(BLACK)), 13, 12)),
  danger('Crossroads, UK', standing([rect(0, 0, 5.6, 23, 0, BLACK), rect(0, -1, 22, 2.4, 0, BLACK)], 14, 14)),
  danger('Two-Way Traffic, UK', standing(flippedX(oncoming), 13, 13)),
)

/**
 * Each digit of the number picks the numeral at that place in the string, so 120 becomes ١٢٠, set
 * above the same number in Latin digits. The string must keep its order from 0 to 9. Only whole
 * numbers from 0 up work: a minus sign or a point finds no numeral and would drop out of the upper
 * text without an error.
 */
const limit = (value: number, region?: string) =>
  sign(
    'Limit {}, Arabic',
    PLAIN,
    redRing(
      discText([...`${value}`].map((digit) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)]).join(''), 6.4, 2.6),
      discText(`${value}`, 4.4, -4.4),
    ),
    { value, region },
  )

/** Facing right, 60 long. */
const camel = [
  blob(
    '-26,30 -20,38 -10,40 -2,52 6,40 12,33 20,30 24,44 28,54 36,53 39,49 32,47 29,36 26,22 14,18 -14,18 -24,20',
    BLACK,
  ),
  [-22, -15, 12, 19].map((x, i) =>
    rod(`${x},22 ${x + (i % 2 ? 2 : -1)},12,2 ${x + (i % 2 ? 1 : -2)},0`, 3.4, BLACK),
  ),
  rod('-25,31 -29,20', 1.6, BLACK),
]

/**
 * The limits are listed by hand because the steps are uneven, with no 110. They pass through an
 * arrow function, since map would otherwise hand the index to limit as its region. The limit of
 * 140 names Saudi Arabia alone.
 */
export const arabCountries = folder(
  'Egypt/Saudi Arabia',
  { region: 'EG|SA' },
  sign('Stop, Arabic', RED, octagon(letters('قف', 0, 0, 15, WHITE, 22))),
  sign(
    'Stop, Arabic/English',
    RED,
    octagon(letters('قف', 0, 4.6, 9.6, WHITE), letters('STOP', 0, -6.4, 6.4, WHITE, 18)),
  ),
  [30, 40, 50, 60, 70, 80, 90, 100, 120].map((value) => limit(value)),
  limit(140, 'SA'),
  sign('Mandatory U-Turn', BLUE, blueDisc(scaled(uTurn(WHITE), 1.1))),
  danger('Camel Crossing', standing(camel)),
)

/**
 * A black square on its corner, 20.2 from centre to corner, is merged with one of 19.4 to make an
 * edge 0.8 wide there. Road Works scales it by 1.3 together with the worker, who is fitted to the
 * room before that.
 */
const thinEdged = [polygon(4, 21.2, 0, 2), merged(polygon(4, 20.2, 0, 1.4, BLACK), polygon(4, 19.4, 0, 1))]
/** Discs are 650 mm across there. */
const larger = (face: Drawing) => scaled(face, 1.08)

/**
 * The region of the chevron is written after the spread so that it replaces any that yellowChevron
 * brings along. The discs go through larger as finished faces, so ring and mark grow together.
 */
export const taiwan = folder(
  'Taiwan',
  { region: 'TW' },
  sign('Stop, Taiwan', RED, scaled(octagon(letters('停', 0, 0, 19, WHITE)), 0.85)),
  sign('Yield, Taiwan', PLAIN, [triangle(-90), letters('讓', 0, 2, 10)]),
  danger('Slow, Taiwan', letters('慢', 0, -1.6, 10)),
  danger('Crossroads, Taiwan', moved(cross(6, 1.6), 0, -1)),
  sign('Road Works, Taiwan', ORANGE, scaled([thinEdged, fitted(worker, 26, 21, -0.4, 1.8)], 1.3)),
  sign(
    'Two-Stage Left Turn',
    BLUE,
    larger(
      blueDisc(
        arrow('7,-5 7,5.4,2 -7,5.4', 2.2, 6.4, WHITE, 5),
        icon('maki/scooter', -1.6, -3.6, 9.6, WHITE),
      ),
    ),
  ),
  { ...yellowChevron, region: 'TW' },
  sign('No Motorcycles', PLAIN, larger(struck(icon('temaki/motorcycle', 0, 0, 17)))),
)
