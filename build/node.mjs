// Imported before anything else, so older versions must be able to read it: they would fail later, in words that help nobody.
const [major, minor] = process.versions.node.split('.').map(Number)

if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12)) {
  console.error(`Quorvel needs Node 20.19, or 22.12 or newer. This is Node ${process.versions.node}.`)
  process.exit(1)
}
