import { complete, type Folder, folder, type Item } from '../../catalog'

/** By need. */
const WANTED = [
  'Midsize_Sedan SUV Pickup Compact Motorcycle Semitrailer_53ft Tractor_LN Minivan SUV_3 Van Midsize_2 Bicycle',
  'Police_SUV School_Bus Box_Truck_24ft Pickup_Single_Cab Sports_Car Metro_Bus Dump_Truck Ambulance_001',
  'Sport_Motorcycle Large_Sedan Delivery_Van Farm_Tractor Horse_and_Buggy',
].flatMap((files) => files.split(' '))

function viewOf(vehicle: Item, side: string): Item[] {
  const file = `${vehicle.file}_${side}`
  const document = vehicle.aspects?.[file]
  const name = `{}, ${side}`
  return document
    ? [{ ...vehicle, name, inserted: vehicle.name, file, document, keywords: undefined, aspects: undefined }]
    : []
}

/** Lists sides of these vehicles that their rings lead to, for those who look for them here. */
export function views(folders: readonly Folder[]): Folder {
  const vehicles = new Map(folders.flatMap((top) => complete(top)).map((item) => [item.file, item]))
  const sides = ['Side', 'Front', 'Rear'].map((side) =>
    folder(
      side,
      {},
      WANTED.flatMap((file) => viewOf(vehicles.get(file)!, side)),
    ),
  )
  return folder('Views', {}, sides)
}
