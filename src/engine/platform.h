#pragma once
// What differs between a desktop and a phone.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/numbers.h"

namespace engine::platform {

const std::string& version();
bool hasPermission(std::string_view name);
void requestPermission(std::string_view name);
bool isOnline();
inline bool isMetered() { return false; }  // on mobile data; a desktop cannot tell
bool hasTouchScreen();
Vec2 screenSize();                            // pixels
void openWebAddress(const std::string& url);  // http and https only
void vibrate(float seconds = 0.2f);
void keepScreenAwake(bool);
void frameRateTarget(int);  // at most 60
int frameRateTarget();
void verticalSync(bool);
std::string clipboard();
void clipboard(const std::string&);

// Freed memory is the system's again: large blocks at once, once this was called before any other thread runs, and the
// small ones whenever `returnMemory` is.
void spareMemory();
void returnMemory();

// Both take effect at the end of the frame, after the scene has closed.
void quit();
// Empties both stores and starts the program anew, so that no class static remembers the old game.
void startAfresh();

// The device's clock, in local time.
struct DateTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
};
DateTime now();

// Files. Writing replaces the whole file or nothing; failures are reported, never thrown.
const std::string& persistentFolder();
bool fileExists(const std::string& path);
bool createFolder(const std::string& path);
// The files in a folder and below it whose names end so, as paths from there, folder by folder in order.
std::vector<std::string> filesBelow(const std::string& folder, std::string_view ending);
std::optional<std::string> readFile(const std::string& path);
bool writeFile(const std::string& path, std::string_view content);
// What a kill has left of files that were being written in this folder or below. Only for whoever writes there alone.
void removeDrafts(const std::string& folder);

}  // namespace engine::platform
