import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fetchBySystem, readProxy } from './systemNetwork'

test('services are asked by the proxy that is set for the program', async () => {
  const proxy = createServer((request, response) => response.end(`by proxy: ${request.url}`))
  proxy.on('connect', (request, socket) => {
    // Whoever is asked for a connection hands on whatever comes.
    socket.write('HTTP/1.1 200 OK\r\n\r\n')
    socket.once('data', () =>
      socket.end(`HTTP/1.1 200 OK\r\nconnection: close\r\n\r\nby proxy: ${request.url}`),
    )
  })
  await once(proxy.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void proxy.close())
  vi.stubEnv('http_proxy', '')
  vi.stubEnv('HTTP_PROXY', `http://127.0.0.1:${(proxy.address() as AddressInfo).port}`)
  onTestFinished(() => void vi.unstubAllEnvs())
  const answer = await fetchBySystem('http://tiles.invalid/1/2/3.png', {})
  expect(await answer.text()).toContain('by proxy: ')
})

test.each([
  ['a picture', 200, 'private, max-age=600', 1],
  ['what nobody may keep', 200, 'no-store', 2],
  ['an error', 503, 'max-age=600', 2],
])('%s that is wanted twice is asked for as often as needed', async (_, status, rule, expected) => {
  let asked = 0
  const service = createServer((_, response) => {
    asked++
    response.writeHead(status, { 'cache-control': rule }).end('content')
  })
  await once(service.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void service.close())
  const address = `http://127.0.0.1:${(service.address() as AddressInfo).port}`
  for (let wanted = 0; wanted < 2; wanted++)
    expect(await (await fetchBySystem(address, {})).text()).toBe('content')
  expect(asked).toBe(expected)
})

test('what is kept of maps does not fill the memory in the course of a day', async () => {
  const asked: string[] = []
  const service = createServer(({ url }, response) => {
    asked.push(url!)
    response.writeHead(200, { 'cache-control': 'max-age=600' }).end('content')
  })
  await once(service.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void service.close())
  const address = `http://127.0.0.1:${(service.address() as AddressInfo).port}`
  const show = async (picture: number) => (await fetchBySystem(`${address}/${picture}`, {})).text()
  for (let picture = 0; picture < 1100; picture += 100)
    await Promise.all(Array.from({ length: 100 }, (_, index) => show(picture + index)))
  await show(0)
  expect(asked.filter((path) => path === '/0')).toHaveLength(2)
})

const settings = (...values: string[]) =>
  ['', 'HKEY_CURRENT_USER\\Software\\Internet Settings', ...values.map((value) => `    ${value}`), ''].join(
    '\r\n',
  )

test.each([
  ['10.0.0.1:8080', 'http://10.0.0.1:8080'],
  ['http=10.0.0.1:80;https=proxy.county.example:8443;ftp=10.0.0.1:21', 'http://proxy.county.example:8443'],
  ['socks=10.0.0.1:1080', undefined],
])('the proxy "%s" of the Internet settings', (value, expected) => {
  const server = `ProxyServer    REG_SZ    ${value}`
  expect(readProxy(settings('ProxyEnable    REG_DWORD    0x1', server))).toBe(expected)
  expect(readProxy(settings('ProxyEnable    REG_DWORD    0x0', server))).toBeUndefined()
})
