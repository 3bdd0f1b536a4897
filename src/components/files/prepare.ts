/** Pictures beyond this many characters as a data address are made smaller before they travel. */
const LONGEST = 409_600
const QUALITY = 0.3

export const MOST_FILES = 9
const LARGEST = 20 * 1024 * 1024
const PROGRAMS = /\.(apk|bat|cmd|com|dll|exe|ipa|jar|js|msi|ps1|scr|sh|vbs)$/i
/** Drawings stay what they are: they would not survive as a photo. */
const PHOTOS = /\.(jpe?g|gif|png|bmp|pic)$/i

interface Prepared {
  content: Blob
  name?: string
}

const dataAddressLength = ({ type, size }: Blob) => `data:${type};base64,`.length + Math.ceil(size / 3) * 4

/** The picture as it would be drawn: the browser turns it upright by itself. */
async function smaller(file: File): Promise<Blob> {
  const picture = new Image()
  picture.src = URL.createObjectURL(file)
  try {
    await picture.decode()
    const canvas = document.createElement('canvas')
    canvas.width = picture.naturalWidth
    canvas.height = picture.naturalHeight
    const pen = canvas.getContext('2d')!
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.drawImage(picture, 0, 0)
    // A phone that cannot draw a picture of this size or kind sends it as it is.
    return await new Promise((resolve) => canvas.toBlob((blob) => resolve(blob ?? file), 'image/jpeg', QUALITY))
  } catch {
    return file
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

async function prepare(file: File): Promise<Prepared> {
  if (!PHOTOS.test(file.name) || !file.type.startsWith('image')) return { content: file, name: file.name }
  const picture = dataAddressLength(file) > LONGEST ? await smaller(file) : file
  return { content: new Blob([picture], { type: 'image/jpeg' }) }
}

/** Makes chosen files ready to be sent, or says what is wrong with them. */
export async function prepareFiles(files: File[]): Promise<Prepared[] | string> {
  if (files.length > MOST_FILES) return '附件数量已达上限！'
  const empty = files.find(({ size }) => !size)
  if (empty) return `“${empty.name}”是空文件，不能上传`
  const program = files.find(({ name }) => PROGRAMS.test(name))
  if (program) return `不能上传程序文件“${program.name}”`

  const prepared: Prepared[] = []
  // One at a time: several large pictures at once are more than a phone can hold.
  for (const file of files) {
    const ready = await prepare(file)
    if (ready.content.size > LARGEST) return `“${file.name}”超过20MB，不能上传`
    prepared.push(ready)
  }
  return prepared
}
