/*
 * Connects the editor to its service and passes on its questions about diagrams, templates and
 * vehicles. Each question is an event whose built-in handler calls the web service and which a
 * host can answer instead; report then hands the outcome to the caller's callbacks. What the
 * connection learns is kept in one session object, which the getters and the error log read.
 * initialize comes first, then connect, and reset starts over with a new session.
 */
import { kavri } from '../kavri'
import { format, nls } from '../nls'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { features } from '../utility/Compatibility'
import { Localization } from '../utility/Localization'
import { SingletonEvent } from '../utility/SingletonEvent'
import { ExceptionLog, type SessionFacts } from './ExceptionLog'
import { HostService } from './HostService'
import { type DecodedVehicle, NHTSAService } from './NHTSAService'
import { RESTService } from './RESTService'

/** What is known of the installation that the editor runs in; empty until the service has answered. */
export interface ProductInfo {
  productId?: string
  productVersion?: string
  featureAcronym?: string
  installationId?: string
  productAcronym?: string
  productType?: string
  desktopMode?: boolean
  computerId?: string
  computerName?: string
}

export interface Connection {
  serviceUrl: string
  templateServiceUrl?: string
  userId: string
  computerId?: string
  productType?: string
  desktopMode?: boolean
}

/**
 * The callbacks that end the argument list of every question. onDone runs after either of the
 * others.
 */
type Answer<Result> = [
  onSuccess: (result: Result) => void,
  onError: (error: Error) => void,
  onDone?: () => void,
]

function event<Values extends unknown[], Result>(builtIn: (...values: Values) => Promise<Result>) {
  return new SingletonEvent<Values, PromiseLike<Result>>(builtIn)
}

const createEvents = () => ({
  getServiceInformation: event(RESTService.getServiceInformation),
  convertLegacyDiagram: event(RESTService.convertLegacyDiagram),
  rasterizeDiagram: event(RESTService.rasterizeDiagram),
  getTemplateGroups: event(RESTService.getTemplateGroups),
  findTemplates: event(RESTService.findTemplates),
  findAllTemplates: event(RESTService.findAllTemplates),
  findTemplatesByLocation: event(RESTService.findTemplatesByLocation),
  getTemplate: event(RESTService.getTemplate),
  decodeVINs: event(NHTSAService.decodeVINs),
})

type StartFailure = [summary: string, errorNumber: number, detail: unknown]

/** What a connection has learned; the error log notes it. */
interface Session extends SessionFacts {
  productInfo: ProductInfo
  templateServiceUrl?: string
}

/** Reaches everything outside the page: a host answers the questions itself or leaves them to the web service. */
class ComputeServiceConnector extends HostService<ReturnType<typeof createEvents>> {
  /**
   * reset puts a new object here and does not empty the old one; connect relies on that to notice
   * that it has been overtaken.
   */
  private session: Session = { productInfo: {} }

  constructor() {
    const notInitialized = 'Compute Service not initialized'
    super({ notInitialized, initializedTwice: 'Compute Service already initialized' }, createEvents)
  }

  initialize(): void {
    this.start()
    RESTService.initialize(this)
    NHTSAService.initialize()
    // The function reads the field at each call, so the log follows the session through a reset.
    ExceptionLog.describeSession = () => this.session
  }

  override reset(): void {
    super.reset()
    RESTService.reset()
    NHTSAService.reset()
    this.session = { productInfo: {} }
  }

  /**
   * These getters are arrow fields, so they keep their object when passed on as plain functions.
   * Before connect the service id and the template address are empty texts.
   */
  getServiceId = (): string => this.known.serviceId ?? ''
  getTemplateServiceUrl = (): string => this.known.templateServiceUrl ?? ''
  getUserId = (): string | undefined => this.known.userId
  getServiceVersion = (): string | undefined => this.known.serviceVersion
  getProductInfo = (): ProductInfo => this.known.productInfo

  /**
   * The getters and connect come through here, so using the service before initialize is caught in
   * one place.
   */
  private get known(): Session {
    this.checkInitialized()
    return this.session
  }

  /** Learns what the editor works with. It stays covered until then, and for good when that fails. */
  async connect(connection: Connection): Promise<void> {
    const { userId, computerId, productType, desktopMode } = connection
    const session = this.known
    const serviceUrl = encodeURI(connection.serviceUrl)
    const templateServiceUrl = encodeURI(
      connection.templateServiceUrl || `${connection.serviceUrl}/templates`,
    )
    // The addresses are stored before the service is asked, since the failure text reads the
    // service id back through getServiceId.
    Object.assign(session, { serviceId: serviceUrl, templateServiceUrl, userId, computerId })
    Object.assign(session.productInfo, { productType, desktopMode: Boolean(desktopMode) })
    Object.assign(kavri.config, { serviceUrl, templateServiceUrl })
    const answer = await this.askForInformation()
    // A reset during the wait has replaced the session. The late answer belongs to the former
    // connection and is dropped without a message.
    if (session !== this.session) return
    if ('failure' in answer) publish(Topic.startupExceptionOccurred, ...answer.failure)
    else this.accept(answer.information)
  }

  private async askForInformation(): Promise<{ information: ProductInfo } | { failure: StartFailure }> {
    try {
      // A missing answer or invalid JSON makes this line throw, and the catch below reports it as
      // failure 100, like a service that cannot be reached. Only a version mismatch gets number
      // 140.
      const information = JSON.parse((await this.events.getServiceInformation.fire())!) as ProductInfo
      const mismatch = findMismatch(information)
      if (!mismatch) return { information }
      return { failure: [nls.errorMessages.vovuvoVadevaVersionMismatch140, 140, mismatch] }
    } catch (error) {
      return { failure: [`The editor's service at "${this.getServiceId()}" can't be reached.`, 100, error] }
    }
  }

  private accept(information: ProductInfo): void {
    const { productInfo, computerId } = this.session
    const { productId, productVersion, featureAcronym, installationId, productAcronym, computerName } =
      information
    // Just the named fields are copied, so productType and desktopMode keep the values that
    // connect was given.
    Object.assign(productInfo, { productId, productVersion, featureAcronym, installationId, productAcronym })
    // A computer id given by the caller wins over the one the service reports.
    Object.assign(productInfo, { computerName, computerId: computerId || information.computerId })
    this.session.serviceVersion = productVersion
    // Published last, so that listeners find the product data and the service version in place.
    publish(Topic.startupComplete, productInfo)
  }

  convertLegacyDiagram(diagram: unknown, ...answer: Answer<string>): void {
    report(this.events.convertLegacyDiagram.fire(diagram), answer)
  }

  /** Makes a picture of the stored diagram. */
  rasterizeDiagram(diagram: string, options: object, ...answer: Answer<string>): void {
    report(this.events.rasterizeDiagram.fire(diagram, options), answer)
  }

  getTemplateGroups(...answer: Answer<string>): void {
    // The locale is read at each call, so a changed language applies from the next question on.
    report(this.events.getTemplateGroups.fire(Localization.getLocale()), answer)
  }

  findTemplates(group: string, text: string, ...answer: Answer<string>): void {
    report(this.events.findTemplates.fire(group, text, Localization.getLocale()), answer)
  }

  findAllTemplates(text: string, ...answer: Answer<string>): void {
    report(this.events.findAllTemplates.fire(text, Localization.getLocale()), answer)
  }

  /** The distance is in metres. */
  findTemplatesByLocation(
    latitude: number,
    longitude: number,
    distance: number,
    ...answer: Answer<string>
  ): void {
    const locale = Localization.getLocale()
    report(this.events.findTemplatesByLocation.fire(latitude, longitude, distance, locale), answer)
  }

  getTemplate(templateId: string, ...answer: Answer<string>): void {
    report(this.events.getTemplate.fire(templateId, Localization.getLocale()), answer)
  }

  decodeVINs(numbers: readonly (string | undefined)[], ...answer: Answer<DecodedVehicle[]>): void {
    report(this.events.decodeVINs.fire(numbers), answer)
  }
}

/** Editor and service must agree in the first two numbers, unless they were installed together. */
function findMismatch({ productVersion, productType }: ProductInfo): string | undefined {
  if (features.desktopRuntime || features.cef || productType === 'nativeMobile') return undefined
  // askForInformation catches this, so a service without a version ends as failure 100 and not as
  // a mismatch.
  if (!productVersion) throw new Error('The service does not tell its version.')
  // The parts are compared as text: 12.3.4 and 12.3.9 both give "12.3" and agree, while 12.1 and
  // 12.10 differ.
  const [editorVersion, serverVersion] = [kavri.config.clientVersion!, productVersion].map((version) =>
    version.split('.').slice(0, 2).join('.'),
  )
  if (editorVersion === serverVersion) return undefined
  return format(nls.errorMessages.vovuvoVadevaVersionMismatchDetail, { editorVersion, serverVersion })
}

function report<Result>(
  promise: PromiseLike<Result> | undefined,
  [onSuccess, onError, onDone]: Answer<Result>,
) {
  // A host's handler may return nothing. This is thrown straight to the caller of the question,
  // and none of the callbacks run.
  if (typeof promise?.then !== 'function') throw new Error('The handler of the host gave no answer.')
  // Wrapping turns a host's bare thenable into a real promise, which has finally. onError hears of
  // a failed question but not of an error thrown inside onSuccess; that one, like an error from
  // onError or onDone, ends in the catch and is published.
  Promise.resolve(promise)
    .then(onSuccess, onError)
    .finally(onDone)
    .catch((error) => publish(Topic.exceptionOccurred, error))
}

export const ComputeService = new ComputeServiceConnector()
