/** Pictures with a longer data URL are compressed before the upload. */
const MAX_DATA_URL = 409_600
const QUALITY = 0.3

export const MAX_FILES = 9
const MAX_SIZE = 20 * 1024 * 1024
const PROGRAMS = /\.(apk|bat|cmd|com|dll|exe|ipa|jar|js|msi|ps1|scr|sh|vbs)$/i
/** Pictures that are converted to JPEG. Vector drawings would lose their quality, so they are uploaded unchanged. */
const PHOTOS = /\.(jpe?g|gif|png|bmp|pic)$/i

interface Prepared {
  content: Blob
  name?: string
}

const dataUrlLength = ({ type, size }: Blob) => `data:${type};base64,`.length + Math.ceil(size / 3) * 4

/** Converts a picture to a smaller JPEG. The browser applies the rotation stored in the file when it draws the picture. */
async function compress(file: File): Promise<Blob> {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  try {
    await picture.decode()
    const canvas = document.createElement('canvas')
    canvas.width = picture.naturalWidth
    canvas.height = picture.naturalHeight
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(picture, 0, 0)
    // If the phone cannot draw a picture of this size or type, upload the original.
    return await new Promise((resolve) => canvas.toBlob((blob) => resolve(blob ?? file), 'image/jpeg', QUALITY))
  } catch {
    return file
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

async function prepare(file: File): Promise<Prepared> {
  if (!PHOTOS.test(file.name) || !file.type.startsWith('image')) return { content: file, name: file.name }
  const picture = dataUrlLength(file) > MAX_DATA_URL ? await compress(file) : file
  return { content: new Blob([picture], { type: 'image/jpeg' }) }
}

/** Prepares chosen files for the upload, or returns an error message. */
export async function prepareFiles(files: File[]): Promise<Prepared[] | string> {
  if (files.length > MAX_FILES) return '附件数量已达上限！'
  const empty = files.find(({ size }) => !size)
  if (empty) return `“${empty.name}”是空文件，不能上传`
  const program = files.find(({ name }) => PROGRAMS.test(name))
  if (program) return `不能上传程序文件“${program.name}”`

  const prepared: Prepared[] = []
  // One at a time, since several large pictures can exceed a phone's memory.
  for (const file of files) {
    const ready = await prepare(file)
    if (ready.content.size > MAX_SIZE) return `“${file.name}”超过20MB，不能上传`
    prepared.push(ready)
  }
  return prepared
}
