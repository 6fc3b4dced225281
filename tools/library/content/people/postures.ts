/** A plain jointed figure from the side, with which investigators show heights, shots, blows and falls. */
import { folder } from '../../catalog'
import { DARK, moved, rod, scaled, shape } from '../../figures'
import { bodyParts, frontal, type Pose, profile } from '../../parts/body'
import { handgun } from '../../parts/pictograms'
import { jointed } from '../../symbols'

const posed = (name: string, pose: Pose, size = 1) =>
  jointed(`Figure, ${name}`, bodyParts(pose, size), { line: size * 0.8 })

const pistol = moved(scaled(handgun(DARK), 0.56), 8)
const rifle = shape('-14,-4,0.6 -14,2,0.6 -3,3.2 9,3.2 10,2.4 28,2.4 28,0.4 10,0 5,-1 2,-1 -3,-0.6', DARK)
const wheel = rod('2,-7 9,7', 1.8, DARK)

const rider = profile('62,48,74', '-50,-16', '-44,-116 -10,-112', rod('-1,0.4 4,0.4,2 9,-15', 2, DARK))
const saddle = shape('-12,-2,1 -3,-5,3 12,-4.4,1 10,-7.4,1 -8,-8.4,2', DARK)

export const postures = folder(
  'Figures',
  { collection: 'PersonBubbleman', keywords: 'figure' },
  posed('Standing', frontal('-84,-87', '-86,-88')),
  posed('Standing, Side', profile('90,90,90', '-92,-88', '-90,-90')),
  posed('Walking', profile('90,88,90', '-76,-64 -106,-94', '-110,-116 -72,-74')),
  posed('Running', profile('80,72,82', '-160,-70 -50,40', '-112,170 -34,-80')),
  posed('Sitting', profile('90,90,90', '-74,-20', '0,-90')),
  posed('Sitting on Ground', profile('100,96,92', '-70,-30 -122,-108,60', '2,-4')),
  posed('Kneeling', profile('90,90,90', '-86,-80', '-90,180,-70')),
  posed('Crouching', profile('66,46,24', '-70,-20', '24,-114')),
  posed('Crawling', profile('8,4,30', '-80,-90,80 -98,-90,80', '-76,180,-70 -98,180,-70')),
  posed('Driving', profile('112,106,96', '-35,10', '14,-42', wheel)),
  posed('Riding', { ...rider, trunk: [saddle, rider.trunk] }),
  posed('Aiming Handgun', profile('90,92,90', '10,12', '-102,-100 -78,-84', pistol)),
  posed('Aiming Rifle', profile('84,84,76', '2,24 -40,70', '-112,-108 -60,-98', rifle)),
  posed('Hands Up', frontal('40,98', '-86,-88')),
  posed('Striking', profile('80,74,82', '-40,30 128,66', '-122,-128 -50,-92', [])),
  posed('Climbing', profile('86,86,92', '70,80 -30,50', '-94,-90 20,-90')),
  posed('Falling', profile('132,128,112', '60,36 178,160', '-20,-40 -48,-58')),
  posed('Bent Forward', profile('40,0,-10', '-50,10', '-92,-90')),
  posed('Thrown', profile('186,212,244', '-120,-100 -150,-130', '10,-40 -14,-62')),
  posed('Lying', profile('180,180,180', '2,0', '0,0')),
  posed('Child', frontal('-76,-82', '-85,-88', 1.5), 0.58),
)
