import { kavri } from '../kavri'
import { ShapeAdd } from './ShapeAdd'
import { ShapeArrange } from './ShapeArrange'
import { ShapeChange } from './ShapeChange'
import { ShapeChangeAttribute } from './ShapeChangeAttribute'
import { ShapeChangeComponentAttribute } from './ShapeChangeComponentAttribute'
import { ShapeChangeDimension } from './ShapeChangeDimension'
import { ShapeDelete } from './ShapeDelete'
import { ShapeInsert } from './ShapeInsert'
import { ShapeTransform } from './ShapeTransform'

/** The commands, for code that can't import them: `new kavri.command.ShapeChange(…)`. */
const command = {
  ShapeAdd,
  ShapeArrange,
  ShapeChange,
  ShapeChangeAttribute,
  ShapeChangeComponentAttribute,
  ShapeChangeDimension,
  ShapeDelete,
  ShapeInsert,
  ShapeTransform,
}

declare module '../kavri' {
  interface Kavri {
    command: typeof command
  }
}
kavri.command = command
