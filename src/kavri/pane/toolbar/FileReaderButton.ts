import { ToolbarToggleButton, type ToolbarToggleButtonOptions } from './ToolbarToggleButton'

export interface FileReaderButtonOptions extends ToolbarToggleButtonOptions {
  /** File types as a file chooser takes them. */
  accept: string
  /** The target of the event holds the chosen files. */
  onSelect(event: Event): void
}

/** A toolbar button that lets the user choose a file. */
export class FileReaderButton extends ToolbarToggleButton {
  private input: HTMLInputElement

  constructor(private readonly options: FileReaderButtonOptions) {
    super(options)
    this.input = this.createInput()
    this.onClick = () => {
      this.checked = false
      this.input.click()
    }
  }

  private createInput(): HTMLInputElement {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = this.options.accept
    input.hidden = true
    input.setAttribute('form', '')
    input.addEventListener('click', (event) => event.stopPropagation())
    input.addEventListener('change', (event) => this.onChange(event))
    this.domNode.append(input)
    return input
  }

  /** A fresh chooser each time, for one that still holds a file doesn't report the same file again. */
  private onChange(event: Event): void {
    this.input.remove()
    this.input = this.createInput()
    this.options.onSelect(event)
  }
}
