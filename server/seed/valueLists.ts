/**
 * Value lists: "code=text" in the order shown; "<parent" behind the text makes an entry depend on the
 * parent list's value. They are served from here, so a change reaches every data file.
 */
const LISTS: Record<string, string> = {
  S_IF: 'Y=是, N=否',
  IS_EFFECTIVE: 'Y=是, N=否',
  GENDER: 'Male=男, Female=女',
  IS_MARRY: 'Y=已婚, N=未婚',
  CERTIFICATE_TYPE: 'IdCard=身份证, Passport=护照, Residence=居住证',
  RELATION_BY_ACCOUNT: 'Relative=亲属, Friend=朋友, Partner=合伙人',
  CONTACTS_TYPE: 'Decision=决策人, Purchase=采购, Finance=财务, Daily=日常联系人',
  // In order of precedence: the offline screens take the first one that the menu offers.
  APP_MENU_OAUTH: 'my=我的, team=团队, org=本组织, subOrg=下属组织, all=全部',

  ORG_TYPE: 'Group=总部, Marketing Center=营销中心, District=大区, Region=区域, Office=办事处',
  POSITION_APPROVE_TYPE: 'POSTN_SALESMAN=业务员, POSTN_INSPECTOR=稽核人员, Shopping Guide=导购',

  ACCT_TYPE: 'Store=网点, KAStore=KA门店, Dealer=经销商, KA=KA客户, DEALER1=经销商, STORE=门店',
  ACCT_STATUS: 'NORMAL=正常, Prospect=潜在, IMPLEMENTING=实施中, Application=申请, BA=审批中',
  ACCT_LEVEL: 'A=A级, B=B级, C=C级',
  VRL_ACCT_INDUSTRY: 'Education=教育, Health=医疗, Hotel=酒店餐饮, Office=企事业单位, Traffic=交通, Property=物业',
  ECON_KIND: 'State=国有企业, Private=私营企业, Joint=合资企业, Institution=事业单位',
  VRL_COMPANY_SIZE: 'S=50人以下, M=50至500人, L=500至2000人, XL=2000人以上',
  ACCNT_EMAIL_PRIORITY: 'High=高, Normal=普通, Low=低',
  ACCNT_EMAIL_TYPE: 'In=收件, Out=发件',
  CLUE_FOLLOW_STATUS: '新建=新建, 跟进中=跟进中, 已转化=已转化, 已关闭=已关闭',
  CLUE_SOURCE: 'VISIT=上门拜访, EXHIBITION=展会, ONLINE=网络咨询, REFERRAL=转介绍, CHANNEL=渠道',
  TUDO_CD: 'Call=电话, Visit=拜访, Meeting=会议, Tasting=品鉴, Other=其他',
  ACTIVITY_IMPORTANT: '高=高, 中=中, 低=低',
  EVT_STAT_CD: '未开始=未开始, 进行中=进行中, 已完成=已完成',
  ACCT_REGION: 'East=华东区, North=华北区, South=华南区, West=西部区',
  ACCT_CITY_RANK: 'A=一线城市, B=二线城市, C=三线城市, D=县级城市',
  ACCT_PLATFORM_NATURE: 'Own=自有平台, Third=第三方平台, None=无',
  ACCT_SALES_PLATFORM: 'Store=实体门店, Online=线上商城, Both=线上线下',
  DEALER_TYPE: 'City=城市经销商, County=县级经销商, Channel=渠道经销商',
  SUB_ACCT_TYPE: 'Single=单店, Chain=连锁',
  CURRENCY: 'CNY=人民币, USD=美元',
  COUNTRY: '中国=中国',
  // Stored by their texts.
  ADDR_TYPE: '注册地址=注册地址, 办公地址=办公地址, 收货地址=收货地址, 开票地址=开票地址',
  QZ_ADR_TYPE: 'Ship=收货地址, Bill=开票地址, Office=办公地址',
  QZ_WH_TYPE: 'Dealer Fixed Werehouse=固定仓库, Dealer Car Werehouse=车销仓库',
  QZ_TARGET_TYPE: '销量目标=销量目标, 网点目标=网点目标',
  STORE_LOCATION_TYPE: 'Street=临街, Mall=商场, Community=社区, School=学校',
  STORE_FITMENT_PROP: 'New=新店装修, Renew=翻新, Move=搬迁装修',
  STORE_INSPECT_RESULT: 'Good=合格, Improve=需整改, Bad=不合格',
  QZ_ACC_COOPERATION: 'NEW=新建, Y=合作中, BA=审批中, INACTIVE=申请停用, N=无效, ACTIVE=已激活',
  QZ_ACC_CHANNELE: 'BLD=便利店, CS=超市, MC=大卖场, YJD=烟酒店, NZ=奶站, SPD=食品店, KA=重点客户',
  QZ_ACC_TYPE: 'Dealstone=经销商配送, directly=直营',
  QZ_ACC_STYLE: 'Store=网点, KAStore=KA门店, Dealer=经销商, KA=KA客户',
  QZ_ACC_LEVEL: 'A=A级, B=B级, C=C级',
  QZ_FORC_UNIT_TYPE: 'Case=箱, Pack=提, Box=盒, Bag=袋, Bottle=瓶, Cup=杯',
  PROD_MAT_SERIES: 'Normal=纯牛奶系列, HighEnd=高端奶系列, Children=儿童奶系列, Fresh=鲜奶系列, Yogurt=酸奶系列, Drink=乳饮料系列',
  PROD_TYPE: 'Regular=常规品, New=新品, Season=季节品, Gift=礼盒装',
  PROD_SPACE: 'Pile=堆头, Shelf=货架, Cooler=冷柜, Counter=收银台',
  PROD_STYLE: 'Festival=节日, Fresh=清新, Playful=童趣, Simple=简洁',
  COLOR_PREFERENCE: 'Blue=蓝色, Green=绿色, Red=红色, Yellow=黄色',
  QZ_BIG_PRO: 'Normal=常温奶, Fresh=低温奶, Yogurt=酸奶, Drink=含乳饮料',

  QZ_VIS_STATUS: 'notVisit=未拜访, visitting=拜访中, visited=已拜访, visitFail=拜访失败',
  QZ_VIS_TYPE: 'Visit=门店拜访, Assistance=协访, Guide=导购拜访, Inspection=稽核',
  // The client tells the kinds apart by these texts.
  QZ_VIS_CONTENT: 'Check=勾选, Judge=判断, Score=打分, Amount=数量, Decimal=小数, Text=文本, LongText=大文本, Photo=拍照',
  QZ_VIS_PRO_PET: 'NEW=新品, SALES=促销',
  QZ_VIS_SALE_TPYE: 'Pile=堆头, Shelf=端架, Discount=特价, Gift=买赠',
  QZ_DEVICE_TYPE: 'Freezer=冰柜, Rack=货架, Counter=专柜',
  QZ_FREEZER_RESULT: 'Normal=正常, Repair=待维修, Stopped=停用',
  QZ_ATTENDANCE_STATUS: 'Inrange=范围内, Outrange=范围外, New=待审批, Approved=已批准, Refused=已拒绝',
  QZ_ATTENDANCE_TYPE: 'visit sign=拜访签到, visit sign out=拜访签退, sign=考勤签到, leave=请假',

  DIRECT_ORDER_STATUS: 'New=新建, Approve=待审批, Submitted=已提交, Shipment=已发货',
  QZ_ORDER_STATUS: 'New=新建, Submitted=已提交, Approval=已审核, Shipment=已发货, Closed=已完成, Canceled=已取消',
  // Orders where colleagues discuss them.
  ORDER_STATUS: 'New=新建, Submitted=已提交, Approval=已审核, Shipment=已发货, Closed=已完成, Canceled=已取消',
  ORDER_TYPE: 'Sales Order=销售订单, Return Sales Order=销售退货订单',
  QZ_SALES_ORDER_TYPE: 'Sales Order=销售订单, Return Sales Order=销售退货订单, Car Order=车销订单, Return Car Order=车销退货订单',
  QZ_SALES_ORDER_PROD_TYPE: 'Sales Products=销售产品, Gift Products=赠送产品',
  QZ_WH_DEAL_TYPE: 'CAR TAKE=提货, CAR OUT=交货, TRANSFER=移库, CHECK=盘点',
  QZ_OUT_STATUS: 'New=新建, Refer=已提交, CANCEL=已撤回, CONFIRM=已确认, REFUSE=已拒绝',
  QZ_PAYMENT_METHOD: 'Cash=现金, Wechat Pay=微信支付, Alipay=支付宝支付, Acount=挂账, Refund=退款',

  QZ_ORDER_LINE_TYPE_HD: '1=普通订单, 2=促销费用订单, 3=陈列费用订单',
  QZ_FORM_TOP_STATUS: 'Submitted=已提交, Approval=已审核, Shipment=已发货, Closed=已完成',
  QZ_FORM_DOT_STATUS: 'Submitted=已提交, Approval=已审核, Shipment=已发货, Closed=已完成',
  QZ_SO_STATUS: 'To Be Submitted=待提交, To Be Approved=待审批, Submitted=已提交, Delivered=已发货, Closed=已完成',
  QZ_SO_SOURCE: 'Dealer=经销商下单, Firm=厂家代下单',
  QZ_SO_MAIN_TYPE: 'Standard Order=标准订单, Back Order=退货订单, JDX=贷项凭证',
  QZ_SOI_STATUS: 'New=新建, Delivered=已发货, Received=已收货, Struck=已划单',
  QZ_GOODS_PLAN_TYPE: 'Normal=正常要货, Urgent=加急要货, Bag=袋装要货, Pillow=枕包要货',
  QZ_GP_SOURCE: 'Dealer GP=经销商提报, Salers GP=业务员提报, System GP=系统生成',
  QZ_GP_BUS_TYPE_DMS: 'Channel=流通渠道, Home=送奶到户, Group=团购',
  QZ_AGOODS_PLAN_STATUS: 'New=新建, Submitted=已提交, Approved=已审核, Returned=已退回',
  QZ_AGOODS_PLAN_SUB_STATUS: 'submit=已提报, unSubmit=未提报',
  QZ_PLAN_PERIOD_TYPE: 'x+1=提前1天, x+2=提前2天, x+3=提前3天',
  QZ_GOODS_CONFIRM_STATUS: 'Unconfirmed=未确认, Confirmed=已确认',

  QZ_OFFLINE_C_STATUS: 'New=新建, In Process=处理中, To Confirm=待确认, Confirmed=确认无误, Rejected=确认有误, System Confirm=系统确认',
  QZ_ACCOUNT_A_STATUS: 'New=新建, In Process=处理中, To Confirm=待确认, Confirmed=确认无误, Rejected=确认有误, System Confirm=系统确认',
  SIGN_STATUS: 'New=未签署, Confirmed=已签署',
  QZ_EXPENSE_SUBJ: 'Promotion=促销费, Display=陈列费',
  QZ_BILL_YESNO: 'Confirmed=无误, Rejected=有误',
  QZ_ACC_WRONG_REASON: 'Delivery=收货差异, Return=退货未入账, Payment=付款未入账, Rebate=返利差异, Other=其他',

  QZ_EXPENSE_STATUS: '待审批=待审批, 通过=通过, 已拒绝=已拒绝',
  QZ_LINE_STA: 'New=待审批, Approved=已批准, Refused=已拒绝',
  QZ_PLAN_CREATE: 'Manual=手工创建, Auto=系统生成',
  QZ_PLAN_TYPE: 'Inspection=稽核',
  QZ_PLAN_CYCLE: 'Week=周, Month=月',
  QZ_FEEDBACK_STATUS: 'New=新建, Feedbacking=反馈中, FeedbackOver=反馈完成, FeedbackFailure=反馈失败',
  QZ_FEEDBACK_TYPE: 'Daily=日常反馈, Audit=稽核反馈',
  POSITION_TYPE: 'POSTN_SALESMAN=业务员, Shopping Guide=导购, 业务主管=业务主管, 大区经理=大区经理, 总经理=总经理',

  FLOW_STATUS: 'Running=审批中, End=已结束',

  // Stages and types are stored by their texts.
  OPTY_STAGE: '新建=新建, 初步接洽=初步接洽, 需求确定=需求确定, 方案/报价=方案/报价, 谈判/合同=谈判/合同, 成交=成交, 失单=失单, 丢单=丢单',
  OPTY_TYPE_CD: '普通商机=普通商机, 重点商机=重点商机',
  OPTY_STATUS: 'New=新建, Submitted=审批中, Committed=已通过, 已拒绝=已拒绝, 已完成=已完成',
  OPTY_SOURCE: 'Visit=上门拜访, Referral=客户介绍, Exhibition=展会',
  OPTY_GRADE: 'A=A级, B=B级, C=C级',
  OPTY_RESULT_FACTOR: 'Price=价格, Quality=产品质量, Service=服务, Relation=客户关系, Competitor=竞争对手',
  RISK_ASSESS: 'Low=低, Middle=中, High=高',
  SALES_AREA: 'North=江北, South=江南',
  AGR_BUSTYPE: '销售=销售, 租赁=租赁, 服务=服务',
  AGR_TYPE: 'Frame=框架合同, Single=单次合同',
  AGR_PRODPRO: 'Standard=标准产品, Custom=定制产品',
  AGR_STATUS: 'New=待签署, Signed=已签署, Ended=已终止',
  AGR_BUS_ENTITY: 'Nanjing=南京公司, Jiangsu=江苏公司',
  AGR_AUD_SITUATION: 'Passed=已通过, Rejected=未通过',
  // Contracts list these as they are stored.
  AGR_PAYTYPE: '预付款=预付款, 进度款=进度款, 尾款=尾款, 质保金=质保金',
  AGR_DEMAND_ITEM: '包装=包装, 检验=检验, 运输=运输, 单证=单证',
  // Order notices show these as they are stored.
  AGR_CATEGORY: '国内合同=国内合同, 国际合同=国际合同',
  BUSINESS_TYPE: '销售=销售, 租赁=租赁, 服务=服务',
  PLACE_ORDER_TYPE: '首次下单=首次下单, 追加下单=追加下单, 补件=补件',
  WALL_THICKNESS_TYPE: '50mm=50mm, 75mm=75mm, 100mm=100mm',
  DOOR_COLOR: '白色=白色, 灰色=灰色, 蓝色=蓝色',
  WINDOW_TYPE: '推拉窗=推拉窗, 平开窗=平开窗, 固定窗=固定窗',
  ROOF_TILE_TYPE: '彩钢瓦=彩钢瓦, 树脂瓦=树脂瓦',
  APPROACH_CONDITION: '具备进场条件=具备进场条件, 道路待修=道路待修, 场地待平整=场地待平整',
  BASE_TYPE: '混凝土基础=混凝土基础, 条形基础=条形基础, 无需基础=无需基础',
  ELECTRICITY_TYPE: '220V=220V, 380V=380V, 现场未通电=现场未通电',
  SERVICE_TYPE: 'Quality=产品质量, Delivery=配送问题, Equipment=冰柜设备, Return=退换货, Consult=咨询',
  SERVICE_STATUS: 'New=新建, Process=进行中, Test=待测试, Discuss=待讨论, Closed=已完成, Cancelled=已取消, Reopen=重新打开, Paused=暂时关闭',
  // Priorities, repairs and tasks are stored by their texts.
  SER_PRIORITY_LEVEL: '极高=极高, 高=高, 中=中, 低=低, 极低=极低',
  SER_SEVERITY_LEVEL: '高=高, 中=中, 低=低',
  SERVICE_REPAIR: '冰柜维修=冰柜维修, 自动售货机维修=自动售货机维修, 展示架更换=展示架更换, 冷链检测=冷链检测',
  SERVICE_REG_STATUS: '未完成=未完成, 已完成=已完成',
  SERVICE_TASK_TYPE: '技术开发=技术开发, 现场实施=现场实施, 客户培训=客户培训, 资料整理=资料整理',
  KNOWLEDGE_TYPE: 'Product=产品知识, Sales=销售方法, Service=售后服务, Policy=制度流程',
  KNOWLEDGE_SECONDARY_TYPE: 'Milk=常温奶<Product, Yogurt=酸奶<Product, Display=陈列<Sales, Talk=沟通<Sales, Cold=冷链<Service, Return=退换货<Service, Visit=拜访规范<Policy',
  QUESTION_ITEM_TYPE: 'Radio=单选, Multiselect=多选, Answer=回答',
  ANNE_STATUS: 'Published=已发布, Expired=已过期',
  ANNE_TYPE: 'Company=公司公告, Product=产品公告, Policy=政策通知',
}

/**
 * Built once when the module loads, as one flat array across all types. Entries are cut at a comma
 * followed by a space, so neither a code nor a text may contain that pair, while single spaces as
 * in `Marketing Center` are kept. `nameOf` and `codeOf` search this array from the front and take
 * the first match, so order matters where a text occurs twice: in `ACCT_TYPE` both `Dealer` and
 * `DEALER1` read 经销商, and `codeOf` answers `Dealer`. Moving `DEALER1` forward would change that
 * answer.
 */
export const valueLists = Object.entries(LISTS).flatMap(([type, entries]) =>
  entries.split(', ').map((entry, index) => {
    // The code ends at the first equals sign, the text at the first "<", and what follows is the
    // parent. `Milk=常温奶<Product` gives `Milk`, 常温奶 and `Product`; `Y=是` leaves the parent empty.
    // An entry without an equals sign does not match, and the fallback array turns it into a row
    // of empty strings instead of an exception.
    const [, val = '', name = '', parentName = ''] = /^(.*?)=([^<]*)<?(.*)$/.exec(entry) ?? []
    // The type in the id keeps equal codes of different lists apart, such as `S_IF-Y` and
    // `IS_EFFECTIVE-Y`, so a code may occur just once within its list. `parentName` holds the
    // parent's code, not its text: `Product` is a `val` of `KNOWLEDGE_TYPE`. `seq` starts at 1 in
    // each list and counts across parents, so `Visit` in `KNOWLEDGE_SECONDARY_TYPE` has 7 although
    // it is the first entry under `Policy`.
    return { id: `${type}-${val}`, type, val, name, parentName, seq: index + 1 }
  }),
)

/** The text of a code, or the code itself. */
export const nameOf = (type: string, val: unknown) => valueLists.find((row) => row.type === type && row.val === val)?.name ?? String(val)

/** The code of a text, or the text itself: phones send both. */
export const codeOf = (type: string, name: unknown) => valueLists.find((row) => row.type === type && row.name === name)?.val ?? name
