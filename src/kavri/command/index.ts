/*
 * Gathers the command classes in one object and hangs it on the shared kavri object. That happens
 * as the module is loaded, so an import without names is enough, and code that uses kavri.command
 * has to run after it.
 */
import { kavri } from '../kavri'
import { AlignGridToShape } from './AlignGridToShape'
import { EraseAndStartOver } from './EraseAndStartOver'
import { LayerChange } from './LayerChange'
import { LoadDiagram } from './LoadDiagram'
import { ShapeAdd } from './ShapeAdd'
import { ShapeArrange } from './ShapeArrange'
import { ShapeChange } from './ShapeChange'
import { ShapeChangeAttribute } from './ShapeChangeAttribute'
import { ShapeChangeComponentAttribute } from './ShapeChangeComponentAttribute'
import { ShapeChangeDimension } from './ShapeChangeDimension'
import { ShapeDelete } from './ShapeDelete'
import { ShapeInsert } from './ShapeInsert'
import { ShapeTransform } from './ShapeTransform'
import { TemplateSelect } from './TemplateSelect'
import { TextGlobalResize } from './TextGlobalResize'
import { ViewActivate } from './ViewActivate'

/** The commands, for code that can't import them: `new kavri.command.ShapeChange(…)`. */
const command = {
  AlignGridToShape,
  EraseAndStartOver,
  LayerChange,
  LoadDiagram,
  ShapeAdd,
  ShapeArrange,
  ShapeChange,
  ShapeChangeAttribute,
  ShapeChangeComponentAttribute,
  ShapeChangeDimension,
  ShapeDelete,
  ShapeInsert,
  ShapeTransform,
  TemplateSelect,
  TextGlobalResize,
  ViewActivate,
}

/**
 * Adds the property to the interface where that is declared. The type is read from the object
 * above, so a class entered there needs no second entry here.
 */
declare module '../kavri' {
  interface Kavri {
    command: typeof command
  }
}
kavri.command = command
