// The item catalogue, and the texts in it that depend on the state of the game.
#include "core/Game.h"
#include "engine/draw/text.h"
#include "hud/UI_All.h"
#include "items/Catalogue.h"
#include "items/Game_Items.h"
#include "items/Notices.h"

namespace {

void describeShipKeys() {
  const std::string suffix = "-启动钥匙";
  for (int ship = 1; ship < Game::kShipSlots; ++ship) {
    const auto shipName = [ship](const char* unknown) {
      const std::string name = secure().getText(join("Ship", ship, "_Name"));  // an import stores the empty one
      return name.empty() ? std::string(unknown) : text::literal(name);
    };
    const std::string owner =
        ship == Game::kRentedShipID ? "租贷船舰[" + shipName("") + "]" : shipName(ship == 1 ? "路易斯的运输船" : "-");
    plain().setText(join("Items_ShipKey", ship, "_name"), shipName("船舰") + suffix);
    plain().setText(join("Items_ShipKey", ship, "_tip"), owner + suffix);
  }
}

void describeChangingItems() {
  describeShipKeys();
  plain().setText("Items_Ice_tip",
                  join("水在低温下凝结而成的固体，看起来再过", plain().getInt("Items_Ice_timer"), "秒就会融化了"));
  plain().setText("Items_UtatokID_tip",
                  join("登记使用者：", text::literal(secure().getText("Name")), "\n识别码[▌▏▎▍▏▏▌▎▍▏▎▌▍▏]"));

  const int recorderQuest = plain().getInt("FeederTask_00046_Save");
  if (recorderQuest >= 9 && recorderQuest <= 20) {
    const char* key = "Items_SancheilRecorder_tip";
    plain().setText(key, join(plain().getText(key), '\n', UI_All::Color_Purple, "已损坏"));
  }
}

// Ammunition used to be carried in the bag; whoever still has some is paid for it.
void refundOldAmmunition() {
  struct Refund {
    const char* key;
    int goldEach;
    const char* message;
  };
  for (const Refund& refund : {Refund{"Items_BulletZhupao", 1800, "主炮弹药补给已删除\n"},
                               Refund{"Items_BulletFupao", 1500, "副炮弹药补给已删除\n"},
                               Refund{"Items_BulletSE", 2000, "S-E弹药补给已删除\n"}}) {
    const int gold = clampCount(std::int64_t(plain().getInt(refund.key)) * refund.goldEach);
    if (gold == 0) continue;
    notice::warn(refund.message + notice::goldGained(gold));
    Game::GetGold(gold);
    plain().erase(refund.key);
  }
}

const DataCheck check("items", [](Problems& problems) {
  Game_Items::catalogue().check(problems);
  problems.require(Game_Items::catalogue().ids().size() <= Game_Items::ListMax, "the bag cannot list them all");
});

}  // namespace

const Catalogue& Game_Items::catalogue() {
  using Column = Catalogue::Column;
  static const Catalogue items{"tables/items",
                               "Game_Items_version",
                               Catalogue::Gaps::LeftOut,
                               {
                                   {"name", Column::Text},
                                   {"tip", Column::Text},
                                   {.name = "buy", .isProtected = true},
                                   {.name = "sale", .isProtected = true},
                                   {"list"},
                                   {"max"},
                                   {"Type", Column::Text},
                                   {"IsLens"},
                                   {"LensType", Column::Text},
                                   {"LensColor"},
                                   {"LensAtkLv"},
                                   {"LensScatterLv"},
                                   {"LensSizeLv"},
                                   {"LensConsumeLv"},
                               }};
  return items;
}

bool Game_Items::isItem(const std::string& id) { return catalogue().has(id); }

void Game_Items::SaveView() {
  if (catalogue().update(SaveData, describeChangingItems)) refundOldAmmunition();
  SaveData = false;
}
