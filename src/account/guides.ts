/**
 * Holds fixed help texts: a role code leads to one or more guides, and each guide is an ordered
 * list of steps with a title and an explanation. A role without an entry gives undefined, which
 * the declared type makes callers handle. Only `cjgly` has two guides, one for use and one for
 * settings.
 */
interface Guide {
  /**
   * Unique in the whole table, not just within one role.
   */
  id: string
  /**
   * Not unique: 使用 occurs under all four roles, so tell guides apart by `id`.
   */
  label: string
  /** The tasks in their order, each with an explanation. */
  steps: [title: string, text: string][]
}

/** Guides for new users, by role code. */
export const guides: Record<string, Guide[] | undefined> = {
  cjgly: [
    {
      id: 'guidelinesUse',
      label: '使用',
      steps: [
        ['查看首页', '应收、应付、销售和采购的最新情况一目了然'],
        ['处理审批', '在“我的单据”中同意、驳回或移交'],
        ['新建事项', '点底部的加号，选择要登记的单据'],
        ['查看报表', '在“报表”中了解业绩、往来和资金'],
      ],
    },
    {
      id: 'guidelinesSetting',
      label: '设置',
      steps: [
        ['完善公司信息', '我的 > 设置 > 公司'],
        ['分配角色', '为财务、销售等员工选择角色'],
        ['选择自定义选项', '按公司的习惯打开或关闭功能'],
        ['添加基础资料', '往来单位、产品服务、银行账户和税率'],
      ],
    },
  ],
  cwry: [
    {
      id: 'guidelinesFinance',
      label: '使用',
      steps: [
        ['添加银行账户', '收款和付款都记入公司的账户'],
        ['登记收款', '认领到账款项，核销应收'],
        ['支付款项', '审批完成的报销、预支和采购在此付款'],
        ['月末结账', '核对流水后结账，进入下一期间'],
      ],
    },
  ],
  xsry: [
    {
      id: 'guidelinesSeller',
      label: '使用',
      steps: [
        ['登记销售合同', '填写客户、明细和收款计划'],
        ['提交审批', '审批人同意后，合同开始执行'],
        ['结算与开票', '按收款计划结算，申请开具发票'],
        ['跟进回款', '随时查看合同已收和未收的金额'],
      ],
    },
  ],
  ptry: [
    {
      id: 'guidelinesOther',
      label: '使用',
      steps: [
        ['完善个人信息', '报销款付至您填写的银行账号'],
        ['随手记费用', '发生时先记下，月底一起报销'],
        ['提交报销', '选择费用记录，附上发票'],
        ['申请借款', '出差或采购前先预支'],
      ],
    },
  ],
}
