#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

struct Catalogue;

// The item catalogue and the bag. An item is its id: the count is the protected key of that name,
// and the catalogue is "<id>_name", "<id>_tip", "<id>_buy" and so on.
class Game_Items : public Component {
 public:
  static constexpr int ListMax = 300;           // entries of the bag list
  static constexpr int GetReWard_temp_Tag = 6;  // every so many adverts give a parts box

  static inline bool Ad_GetItems_on = false;       // an advert was watched to the end
  static inline bool Goods_GetItems_on = false;    // a supply crate was opened
  static inline bool GetReWard_on = false;         // a parts box was opened
  static inline std::vector<std::string> TipList;  // pages of the note last read

  bool SaveData = false;   // rewrite the catalogue although the version is the same
  int GetReWard_temp = 0;  // rewards are drawn only while this is below GetReWard_temp_Tag

  void fields(Fields& f) override {
    f("SaveData", SaveData);
    f("GetReWard_temp", GetReWard_temp);
  }

  static const Catalogue& catalogue();
  static bool isItem(const std::string& id);  // by the table, for checks of data

  // The bag. A negative `Num` takes away; `IsView` chooses the tip popup over the pickup notice.
  static void Get_Items(const std::string& Get_ItemsName, int Num, bool IsView);
  static int GetNum(const std::string& Name, int Value = 0);  // the count held
  static std::string nameOf(const std::string& id);           // empty: there is no such item
  static int capOf(const std::string& id);                    // the most one can carry
  static std::string listKey(int entry);                      // "ItemsList_<entry>_Id"
  static void BuyItems(const std::string& BuyItemsName, int Num);
  static void SaleItems(const std::string& SaleItemsName, int Num);

  // What a dying enemy drops: `Value` of the item, one time in `Rate`.
  static void NpcItemsList(const std::string& ItemsName, int Value, int Rate);

  // Using an item. UseItems chooses among the others.
  static void UseItems(const std::string& UseItemsName);
  static void SetRepairkit();
  static void SetTankPaint(const std::string& UseItemsName);
  static void UseSpecialSkill(const std::string& UseItemsName);
  static void ShipAutoBack(int ID, const std::string& UseItemsName);

  // Restoratives. Those without a target go to the row chosen in the companion picker.
  static void UseHpUp(int Value, const std::string& UseItemsName);
  static void UseSpUp_All(int Value, const std::string& UseItemsName);
  static void UseTankItems(const std::string& UseItemsName);
  static void UseTankItems_ToTagObj(Ref<Object> TagObj, const std::string& UseItemsName);
  static void UseHumanItems(const std::string& UseItemsName);
  static void UseHumanItems_ToTagObj(Ref<Object> TagObj, const std::string& UseItemsName);

  // Random rewards.
  void AD_GetItems(bool IsAds);             // for an advert or a supply crate
  void GetReWard();                         // for a parts box
  static void SetAd_videoScore(int Value);  // adds advert points

  void started() override;
  void lateFrame() override;

 private:
  void SaveView();  // writes the catalogue when the application version has changed
  static void giveStartingItems();
};
