#pragma once

#include <string>

#include "engine/engine.h"

// The title screen: its panels, the preloading of the first area, and the way to the loader.
class UI_Start : public Component {
 public:
  static inline bool GameStart = false;                 // the start button was pressed
  static inline bool GameStart_Can = false;             // the first area is preloaded; stays set for the whole run
  static inline int Font_Num = 0;                       // 0 simplified, 1 traditional glyphs
  static inline bool Panel_Read_on = false;             // the file-import panel is open
  static inline bool IsCanRead = false;                 // a save was found and may be imported
  static inline std::string Read_SaveTip;               // the status line of the file-import panel
  static inline bool Panel_Read_CopyBuffer_on = false;  // the clipboard-import panel is open
  static inline bool Panel_DeleteData_on = false;       // the delete-data panel is open
  static inline bool Panel_Tip_on = false;              // the tip panel is open
  static inline std::string Tip;                        // the text of the tip panel

  // Opens the tip panel with this text.
  static void Show_Tip(const std::string& text);

  void started() override;
  void lateFrame() override;

 private:
  void handOver();
  void showPanels();
  void LoadTagScene();

  float Start_timer = 0;  // s since the start button
  bool on = false;        // the loader has been asked
  bool LoadResource_on = false;
  float LoadResource_timer = 0;
};
