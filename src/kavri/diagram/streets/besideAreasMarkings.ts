/** What the symbol library has to paint on lanes, by file names. */
const MARKINGS = new Set(
  `Stop_Bar Yield_Line Give_Way_Triangle Bike_Box Motorcycle_Waiting_Box Two_Stage_Turn_Box
  Straight_Arrow Left_Turn_Arrow Right_Turn_Arrow Straight_or_Left_Arrow Straight_or_Right_Arrow
  Left_or_Right_Arrow Three_Way_Arrow U_Turn_Arrow Merge_Left_Arrow Merge_Right_Arrow
  ONLY STOP SLOW SCHOOL BUS YIELD_Marking XING_Marking AHEAD_Marking KEEP_CLEAR_Marking Keep_Clear_Box
  Stop_Marking_Arabic Stop_Marking_Taiwan Slow_Marking_Taiwan
  Bicycle_Marking Shared_Lane_Marking Railway_Marking Carpool_Diamond Hatched_Area Gore_Chevrons Zigzag_Lines`.split(
    /\s+/,
  ),
)

export const isLaneMarking = (source: unknown): boolean => MARKINGS.has(String(source))
