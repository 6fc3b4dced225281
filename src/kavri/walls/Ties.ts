/** Things that move or stay, and what it costs to part them. */
export class Ties {
  private readonly prices = new Map<string, Map<string, number>>()

  /** When the first moves the other one has to come along, or the price is paid. */
  pull(one: string, other: string, price = Number.POSITIVE_INFINITY): void {
    this.pricesFrom(one).set(other, this.priceOf(one, other) + price)
  }
  /** Neither moves without the other one. */
  bind(one: string, other: string): void {
    this.pull(one, other)
    this.pull(other, one)
  }

  /**
   * What moves with the first thing while the last one stays: for the lowest price, and then as few as can be.
   * This uses the ties up.
   */
  movingWith(first: string, last: string): { moving: ReadonlySet<string>; price: number } | undefined {
    // A minimum cut: the cheapest ties are filled until nothing leads from the first to the last.
    let total = 0
    for (;;) {
      const reachedFrom = new Map([[first, first]])
      for (const [one] of reachedFrom)
        for (const [other, price] of this.pricesFrom(one))
          if (price > 0 && !reachedFrom.has(other)) reachedFrom.set(other, one)
      if (!reachedFrom.has(last)) return { moving: new Set(reachedFrom.keys()), price: total }
      const steps: [string, string][] = []
      for (let one = last; one !== first; one = reachedFrom.get(one)!)
        steps.push([reachedFrom.get(one)!, one])
      const flow = Math.min(...steps.map(([one, other]) => this.priceOf(one, other)))
      if (flow === Number.POSITIVE_INFINITY) return undefined
      total += flow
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
