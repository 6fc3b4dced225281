export { kavri as services } from '../kavri'
