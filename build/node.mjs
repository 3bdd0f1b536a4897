// Checks Node's version before anything else is imported: older versions would fail later, with unclear errors. So this file must
// also run on them.
const [major, minor] = process.versions.node.split('.').map(Number)

if (major < 20 || major === 21 || (major === 20 && minor < 19) || (major === 22 && minor < 12)) {
  console.error(`Quorvel needs Node 20.19, or 22.12 or newer. This is Node ${process.versions.node}.`)
  process.exit(1)
}
