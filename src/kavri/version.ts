/** Version of the engine: its first two numbers must be those of the service that it works with. */
export const version = { clientVersionNum: '25.0.0.0' } as const
