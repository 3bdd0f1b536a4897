/*
 * Builds short static HTML pages and offers them in a lookup table. The table is filled once, when
 * the module loads, so a reader gets finished markup and must handle undefined for an unknown key.
 */
import { html } from 'hono/html'

/**
 * `html` escapes the title and the texts, so markup in them shows as plain characters. The mapped
 * fragments are `html` results already and are not escaped twice.
 */
const page = (title: string, ...paragraphs: string[]) => html`<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>${title}</title>
    <style>
      body { max-width: 640px; margin: 0 auto; padding: 24px 20px 48px; font: 16px/1.8 system-ui, sans-serif; color: #1f2733 }
      h1 { font-size: 22px }
    </style>
  </head>
  <body>
    <h1>${title}</h1>
    ${paragraphs.map((text) => html`<p>${text}</p>`)}
  </body>
</html>`

/** External pages to which the app links. */
export const pages: Record<string, ReturnType<typeof page> | undefined> = {
  agreement: page(
    '用户协议',
    '这是演示环境的用户协议。正式使用时，请在构建设置中填写贵公司协议页面的地址。',
    '演示数据保存在本机内存中，服务重启后恢复原状。',
  ),
  privacy: page(
    '隐私权协议',
    '这是演示环境的隐私权协议。正式使用时，请在构建设置中填写贵公司协议页面的地址。',
    '演示环境不会把任何内容发送到本机以外。',
  ),
  help: page(
    '帮助文档',
    '首页查看应收、应付和待审批的单据；应用中可以找到全部功能；点击底部的加号新建单据。',
    '单据提交后由审批人依次处理，可在“我的单据”中查看进度。',
  ),
  setup: page(
    '快速设置',
    '第一步：在“我的—设置”中完善公司信息，并为员工分配角色。',
    '第二步：添加往来单位、产品服务和银行账户。',
    '第三步：设置结算条件和税率，启用需要的自定义选项。',
  ),
  daily: page(
    '快速操作',
    '登记销售合同，按收款计划结算，收到款项后认领并核销。',
    '采购与报销提交后进入审批，审批完成即可付款。',
  ),
  service: page('在线客服', '您好！演示环境没有客服在线，请联系贵公司的系统管理员。'),
}
