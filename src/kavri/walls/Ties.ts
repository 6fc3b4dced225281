/** Things that move or stay, and what it costs to part them. */
export class Ties {
  private readonly prices = new Map<string, Map<string, number>>()

  /** When the first moves the other one has to come along, or the price is paid. */
  pull(one: string, other: string, price = Number.POSITIVE_INFINITY): void {
    this.pricesFrom(one).set(other, this.priceOf(one, other) + price)
  }
  /** Neither moves without the other one. */
  bind(one: string, other: string, price?: number): void {
    this.pull(one, other, price)
    this.pull(other, one, price)
  }

  /** What moves with the first thing while the last one stays: for the lowest price, and then as few as can be. */
  movingWith(first: string, last: string): ReadonlySet<string> | undefined {
    // As much as all ties hold together flows from the first to the last; what it no longer reaches stays behind.
    for (;;) {
      const before = new Map([[first, first]])
      for (const [one] of before)
        for (const [other, price] of this.pricesFrom(one))
          if (price > 0 && !before.has(other)) before.set(other, one)
      if (!before.has(last)) return new Set(before.keys())
      const steps: [string, string][] = []
      for (let one = last; one !== first; one = before.get(one)!) steps.push([before.get(one)!, one])
      const flow = Math.min(...steps.map(([one, other]) => this.priceOf(one, other)))
      if (flow === Number.POSITIVE_INFINITY) return undefined
      for (const [one, other] of steps) {
        this.pull(one, other, -flow)
        this.pull(other, one, flow)
      }
    }
  }

  private pricesFrom(one: string): Map<string, number> {
    const known = this.prices.get(one) ?? new Map<string, number>()
    this.prices.set(one, known)
    return known
  }
  private priceOf(one: string, other: string): number {
    return this.pricesFrom(one).get(other) ?? 0
  }
}
