#include <string_view>

#include "qor/text/link/link_patterns.h"

namespace KIVO::QOR::LinkPatterns {
namespace {

/// A region of China and its parts, without the titles that say what kind of region they are. Bars
/// separate the parts, as alternatives of a regular expression.
struct Region {
    std::u16string_view name;
    std::u16string_view urban;  // the districts of a municipality, the cities of a province
    std::u16string_view rural;  // the counties of a municipality, the prefectures of a province
};

// Most names come from the package china-division, Copyright (c) modood, under the MIT licence:
// see NOTICE.md.
// clang-format off
constexpr Region MUNICIPALITIES[] = {
    {u"北京",
     u"东城|西城|朝阳|丰台|石景山|海淀|门头沟|房山|通州|顺义|昌平|大兴|怀柔|平谷|密云|延庆",
     u""},
    {u"天津",
     u"和平|河东|河西|南开|河北|红桥|东丽|西青|津南|北辰|武清|宝坻|滨海新?|宁河|静海|蓟州",
     u""},
    {u"上海",
     u"黄浦|徐汇|长宁|静安|普陀|虹口|杨浦|闵行|宝山|嘉定|浦东新?|金山|松江|青浦|奉贤|崇明",
     u""},
    {u"重庆",
     u"万州|涪陵|渝中|大渡口|江北|沙坪坝|九龙坡|南岸|北碚|綦江|大足|渝北|巴南|黔江|长寿|江津|"
     u"合川|永川|南川|璧山|铜梁|潼南|荣昌|开州|梁平|武隆",
     u"城口|丰都|垫江|忠|云阳|奉节|巫山|巫溪|石柱|秀山|酉阳|彭水"},
};

/// The provinces and the autonomous regions.
constexpr Region PROVINCES[] = {
    {u"河北",
     u"石家庄|唐山|秦皇岛|邯郸|邢台|保定|张家口|承德|沧州|廊坊|衡水",
     u""},
    {u"山西",
     u"太原|大同|阳泉|长治|晋城|朔州|晋中|运城|忻州|临汾|吕梁",
     u""},
    {u"内蒙古",
     u"呼和浩特|包头|乌海|赤峰|通辽|鄂尔多斯|呼伦贝尔|巴彦淖尔|乌兰察布",
     u"兴安|锡林郭勒|阿拉善"},
    {u"辽宁",
     u"沈阳|大连|鞍山|抚顺|本溪|丹东|锦州|营口|阜新|辽阳|盘锦|铁岭|朝阳|葫芦岛",
     u""},
    {u"吉林",
     u"长春|吉林|四平|辽源|通化|白山|松原|白城",
     u"延边"},
    {u"黑龙江",
     u"哈尔滨|齐齐哈尔|鸡西|鹤岗|双鸭山|大庆|伊春|佳木斯|七台河|牡丹江|黑河|绥化",
     u"大兴安岭"},
    {u"江苏",
     u"南京|无锡|徐州|常州|苏州|南通|连云港|淮安|盐城|扬州|镇江|泰州|宿迁",
     u""},
    {u"浙江",
     u"杭州|宁波|温州|嘉兴|湖州|绍兴|金华|衢州|舟山|台州|丽水",
     u""},
    {u"安徽",
     u"合肥|芜湖|蚌埠|淮南|马鞍山|淮北|铜陵|安庆|黄山|滁州|阜阳|宿州|六安|亳州|池州|宣城",
     u""},
    {u"福建",
     u"福州|厦门|莆田|三明|泉州|漳州|南平|龙岩|宁德",
     u""},
    {u"江西",
     u"南昌|景德镇|萍乡|九江|新余|鹰潭|赣州|吉安|宜春|抚州|上饶",
     u""},
    {u"山东",
     u"济南|青岛|淄博|枣庄|东营|烟台|潍坊|济宁|泰安|威海|日照|临沂|德州|聊城|滨州|菏泽",
     u""},
    {u"河南",
     u"郑州|开封|洛阳|平顶山|安阳|鹤壁|新乡|焦作|濮阳|许昌|漯河|三门峡|南阳|商丘|信阳|周口|"
     u"驻马店",
     u""},
    {u"湖北",
     u"武汉|黄石|十堰|宜昌|襄阳|鄂州|荆门|孝感|荆州|黄冈|咸宁|随州",
     u"恩施"},
    {u"湖南",
     u"长沙|株洲|湘潭|衡阳|邵阳|岳阳|常德|张家界|益阳|郴州|永州|怀化|娄底",
     u"湘西"},
    {u"广东",
     u"广州|韶关|深圳|珠海|汕头|佛山|江门|湛江|茂名|肇庆|惠州|梅州|汕尾|河源|阳江|清远|东莞|"
     u"中山|潮州|揭阳|云浮",
     u""},
    {u"广西",
     u"南宁|柳州|桂林|梧州|北海|防城港|钦州|贵港|玉林|百色|贺州|河池|来宾|崇左",
     u""},
    {u"海南",
     u"海口|三亚|三沙|儋州",
     u""},
    {u"四川",
     u"成都|自贡|攀枝花|泸州|德阳|绵阳|广元|遂宁|内江|乐山|南充|眉山|宜宾|广安|达州|雅安|巴中|"
     u"资阳",
     u"阿坝|甘孜|凉山"},
    {u"贵州",
     u"贵阳|六盘水|遵义|安顺|毕节|铜仁",
     u"黔西南|黔东南|黔南"},
    {u"云南",
     u"昆明|曲靖|玉溪|保山|昭通|丽江|普洱|临沧",
     u"楚雄|红河|文山|西双版纳|大理|德宏|怒江|迪庆"},
    {u"西藏",
     u"拉萨|日喀则|昌都|林芝|山南|那曲",
     u"阿里"},
    {u"陕西",
     u"西安|铜川|宝鸡|咸阳|渭南|延安|汉中|榆林|安康|商洛",
     u""},
    {u"甘肃",
     u"兰州|嘉峪关|金昌|白银|天水|武威|张掖|平凉|酒泉|庆阳|定西|陇南",
     u"临夏|甘南"},
    {u"青海",
     u"西宁|海东",
     u"海北|黄南|海南|果洛|玉树|海西"},
    {u"宁夏",
     u"银川|石嘴山|吴忠|固原|中卫",
     u""},
    {u"新疆",
     u"乌鲁木齐|克拉玛依|吐鲁番|哈密",
     u"昌吉|博尔塔拉|巴音郭楞|阿克苏|克孜勒苏|喀什|和田|伊犁|塔城|阿勒泰"},
    {u"台湾",
     u"台北|新北|桃园|台中|台南|高雄|基隆|新竹|嘉义",
     u""},
};
// clang-format on

/// The peoples whose names stand in the titles of autonomous counties and prefectures.
constexpr std::u16string_view PEOPLES =
    u"(?:(?:朝鲜|土家|苗|藏|羌|彝|布依|侗|哈尼|壮|傣|白|景颇|傈僳|回|蒙古|柯尔克孜|哈萨克)族?)*";
constexpr std::u16string_view SPECIAL_REGIONS = u"(?:香港|澳门)(?:特别)?(?:行政区)?";
/// County, town, street, number, estate, building, entrance, room and village. Each of them may be
/// missing.
constexpr std::u16string_view REST_OF_ADDRESS =
    u"((.+(区|县|旗|海域|岛))?)((.+(区|镇|乡|街道(办事处)?))?)"
    u"((.+(路|街|里|巷))?(.+(#|号))?(.+([小社]?区)|弄)?(.+(栋|楼|幢))?(.+单元)?"
    u"(.+(室|户|房(间)?))?((.+(村|屯|庄))?(.+(组|屯|号))?)?)";

/// Returns an expression for any part of the region, with or without its title.
std::u16string AnyPart(const Region& region, std::u16string_view urbanTitle,
                       std::u16string_view ruralTitle) {
    std::u16string parts = Group(region.urban) + Optional(urbanTitle);
    if (!region.rural.empty()) {
        parts += u'|' + Group(region.rural) + Optional(ruralTitle);
    }
    return Group(parts);
}

}  // namespace

std::u16string MakeMapAddress() {
    // The titles mean: 市 city, 区 district, 县 county, 自治县 autonomous county, 省 province,
    // 自治区 autonomous region, 自治州 autonomous prefecture, and 地区, 盟 and 州 other
    // prefectures.
    const std::u16string peoples(PEOPLES);
    std::u16string regions;
    // An address may leave out the district of a municipality, and the province of a city.
    for (const Region& city : MUNICIPALITIES) {
        regions +=
            Group(city.name) + u"市?" + AnyPart(city, u"区", u"县|" + peoples + u"自治县") + u"?|";
    }
    for (const Region& province : PROVINCES) {
        regions += Optional(Group(province.name) + Optional(u"省|(?:壮族|回族|维吾尔)?自治区")) +
                   AnyPart(province, u"市", u"地区|盟|州|" + peoples + u"自治州") + u'|';
    }
    // These characters have no upper and lower case, and to ignore case would slow every
    // comparison.
    return u"(?-i)" + Group(regions.append(SPECIAL_REGIONS)).append(REST_OF_ADDRESS);
}

}  // namespace KIVO::QOR::LinkPatterns
