import { expect, test } from 'vitest'
import { findVehicleColor, findVehicleSymbol, findVehicleType, isShownByDefault } from './vehicleData'

test.each([
  ['Type', 'Pickup Truck', 'pickup', 'Pickup'],
  ['type', 'Sport Utility Vehicle', 'sport utility', 'SUV_3'],
  ['type', 'twoDoor', 'twoDoor', 'Sports_Car'],
  ['TypeId', '7', '7', 'SUV_3'],
  ['typeid', '14', '14', 'Vehicle_Label'],
  ['type', 'constructor', 'constructor', 'Vehicle_Label'],
])('%s "%s" is the type %s and the symbol %s', (name, value, type, symbol) => {
  expect(findVehicleType([{ name, value }])).toBe(type)
  expect(findVehicleSymbol(type)).toBe(symbol)
})

test('the type id goes before the type word', () => {
  const rows = [
    { name: 'type', value: 'van' },
    { name: 'typeid', value: '6' },
  ]
  expect(findVehicleType(rows)).toBe('6')
})

test.each([
  ['grey', '#808080'],
  ['Grey', undefined],
  ['toString', undefined],
])('colour word %s', (value, color) => {
  expect(findVehicleColor([{ name: 'Color', value }])).toBe(color)
})

test('year, make and model are shown, in any letter case', () => {
  expect(['Year', 'MAKE', 'model', 'VIN', 'type'].filter(isShownByDefault)).toEqual(['Year', 'MAKE', 'model'])
})
