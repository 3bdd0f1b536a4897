type Task = () => unknown

let tasks: Task[] = []
let run: Promise<void> | undefined

async function runAll() {
  try {
    while (tasks.length) {
      const taken = tasks
      tasks = []
      for (const task of taken) await task()
    }
  } finally {
    tasks = []
    run = undefined
  }
}

/** Runs tasks one after another; a failing task ends the run and drops what was waiting. */
export const taskQueue = {
  push(...added: Task[]) {
    tasks.push(...added)
  },
  exec() {
    return (run ??= Promise.resolve().then(runAll))
  },
}
