/** `groupId` for contracts of any type. */
export const ALL_TYPES = '0'

/** `key` is the field for the id of a group in the request for its contract lines. */
export const analysisGroups = [
  { text: '按部门', value: '1', key: 'deptId' },
  { text: '按负责人', value: '2', key: 'userId' },
  { text: '按往来单位', value: '3', key: 'relatedId' },
  { text: '按项目', value: '4', key: 'projectId' },
  { text: '按产品', value: '5', key: 'serviceId' },
]
