/*
 * Posts true once it listens, then answers messages through unpackTiff.
 */
import { unpackTiff } from './unpackTiff'

addEventListener('message', ({ data }) => void unpackTiff(data).then(postMessage, reportError))
postMessage(true)
