#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// The conversation panel.
class UI_NpcSay : public Component {
 public:
  static inline bool NpcSay_on = false;  // a conversation is open; the world stands still
  static inline bool SayNext = false;    // the current step has been entered
  static inline int NpcSay_Num = 0;      // the scripted conversation; 0 when closed
  static inline int SayNum = 0;          // the current step
  static inline int Say_Type = 0;        // what a passer-by speaks: 0 a remark, 1 a list of lines

  static inline std::string PasserbyName;  // speaker of a remark, "-" for none; empty: the script speaks
  static inline std::string PasserbyIcon;
  static inline std::string PasserbySay;
  static inline std::vector<std::string> PasserbySay_NameID;  // for each line of a list: speaker ("-" for none),
  static inline std::vector<std::string> PasserbySay_IconID;  // portrait,
  static inline std::vector<std::string> PasserbySay_List;    // text
  static inline std::vector<int> PasserbySay_SayObjID;        // and effect (index into Say_obj)

  static inline bool IsOpenShop = false;       // the open remark leads to a shopkeeper's goods
  static inline bool IsOpenShop_Rent = false;  // the open remark leads to a rental offer

  // Opens a conversation of the script, in place of one that is open.
  static void Say(int Num);
  // Opens a one-line remark; dropped while a conversation is open.
  static void SayOn(const std::string& Name, const std::string& Icon, const std::string& Say);
  // Opens a list of lines, as long as SayList; dropped while a conversation is open.
  static void SayListOn(const std::vector<std::string>& Name, const std::vector<std::string>& Icon,
                        const std::vector<std::string>& SayList, int SayList_Length, const std::vector<int>& SayObjID);
};
