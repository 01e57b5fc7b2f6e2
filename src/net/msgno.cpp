/*
 * Turns a result code of the server into the Chinese text that the player reads. A code without a
 * case gives an empty string, and the functions in results.cpp take that as a sign to show
 * nothing, so a new code stays silent until it gets a case here.
 */
#include "src/net/msgno.h"

namespace game::msgno {

std::string get_content(int code) {
    switch (code) {
        // Successes have texts as well, so a text that is not empty does not mean a refusal.
        // Whoever wants refusals alone has to ask isSuccess first, as tellRefusal does.
        case SUCCESS: return "成功";
        case FAILED: return "失败";
        case AUTH_LOGIN_FAILURE: return "登录失败";
        case AUTH_NOT_LOGIN: return "尚未登录";
        // The text speaks of a repeated login, which the name of the code does not show.
        case AUTH_LOGIN_ACCOUNT_FAILURE: return "重复登录";
        case AUTH_LOGIN_VERSIONS_ERROR: return "版本和服务器版本不匹配";
        case ACCOUNT_ROLS_CREATE_FAIL: return "创建账号角色失败";
        // The 20 is plain text, tied to no constant: if the permitted length changes, this
        // sentence has to be changed by hand.
        case ACCOUNT_ROLS_CREATE_NAME_LEN: return "角色名字长度不能超过20个字符";
        case ACCOUNT_ROLS_CREATE_NAME_USED: return "角色名字被使用了";
        case QUEST_LIST_SUC: return "查询任务列表成功";
        case QUEST_ACCEPT_SUC: return "接受任务成功";
        case QUEST_SUBMIT_SUC: return "提交任务成功";
        case QUEST_FRESH_SUC: return "刷新任务成功";
        case BAG_GET_ITEM_LIST_SUC: return "获取背包道具信息成功";
        case BAG_USE_ITEM_SUC: return "使用道具成功";
        case BAG_SELL_ITEM_SUC: return "出售道具成功";
        case BAG_EQUIP_ITEM_SUC: return "装备道具成功";
        case BAG_UNEQUIP_ITEM_SUC: return "脱下装备成功";
        case BAG_CHANGE_ITEM_SUC: return "背包中道具数量改变成功";
        case PLAYER_EQUIP_UPDATE_SUC: return "装备更新成功";
        case PLAYER_EQUIP_AUTO_SUCC: return "自动穿装备成功";
        case ITEM_AUTO_FUSEITEM_SUCC: return "自动合成道具成功";
        case BAG_COLLATING_ITEM_LIST_SUCC: return "整理背包成功";
        case BAG_QUICKSELL_ITEM_SUCC: return "一键出售成功";
        case ITEM_GIFT_OPEN_SUCC: return "开启礼包成功";
        case BAG_FULL: return "背包空间不足";
        case EQUIP_UP_LEV_FAILED: return "强化失败";
        case FORGE_DRUG_COUNT_ERR: return "该丹药的服用次数已达上限";
        case PLAYER_BUY_STRGCD_SUC: return "清除冷却时间成功";
        case PLAYER_OBJ_ERR: return "该玩家不在线";
        case SHOP_BUY_SUCCESS: return "购买成功";
        case SHOP_NOT_NUMBER: return "物品已售空";
        case SKILL_QUEST_FAL: return "查询技能失败";
        case SKILL_UPGRADE_FAL: return "升级技能失败";
        case SKILL_NOT_LEV: return "角色等级不够";
        // The names mislead easily: here MONEY is the coins, 金币, and GOLD in the next case is the
        // ingots, 元宝. Exchanging the two texts would tell the player to get the wrong currency.
        case SKILL_NOT_MONEY: return "角色金币不足";
        case SKILL_NOT_GOLD: return "角色元宝不足";
        case SKILL_NOT_SP: return "武魂不足";
        case SKILL_NOT_ID: return "技能不存在";
        case SKILL_NOT_NEXT: return "没有可升级的技能";
        case SKILL_NOT_PROFESSION: return "角色职业不符合";
        case SKILL_MAX_LEV: return "已经达到最高等级";
        case SKILL_NOT_EXP: return "经验不足";
        case SKILL_NOT_ITEM: return "所需道具不足";
        case ARENA_BUY_SHOP_SUC: return "购买成功";
        case BATCH_ASKING_NOT_ONLINE: return "部分玩家不在线";
        case MAX_VISTOR_NUM: return "今日拜访次数已达上限";
        case CHAT_NOT_PEOPLE: return "您所私聊的玩家不在线";
        case SEND_MESSAGE_FREQUENTLY: return "发送消息太频繁";
        case GUILD_GUILD_NAME_ERROR: return "公会名称重复";
        case GUILD_BUY_SHOP_ERROR: return "购买失败";
        // The same text as for SHOP_NOT_NUMBER, so a text cannot be traced back to one code. The
        // next case speaks of today's stock only.
        case GUILD_SHOP_NUM_ERROR: return "物品已售空";
        case GUILD_SHOP_LIMT_ERROR: return "今天已经卖完啦";
        case GUILD_CON_NO_MORE_ERROR: return "贡献不足";
        default: return "";
    }
}

}  // namespace game::msgno
