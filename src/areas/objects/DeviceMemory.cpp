#include "areas/objects/DeviceMemory.h"

#include "areas/objects/Scene_Device.h"

COMPONENT(DeviceMemory);

std::string DeviceStates::read() const {
  std::string text = plain().getText(key);
  text.resize(length, '0');
  for (char& state : text)
    if (state != '1') state = '0';
  return text;
}

bool DeviceStates::isSet(int position) const { return position >= 0 && position < length && read()[position] == '1'; }

void DeviceStates::set(int position, bool one) const {
  if (position < 0 || position >= length) return;
  std::string text = read();
  text[position] = one ? '1' : '0';
  plain().setText(key, text);
}

void DeviceMemory::fields(Fields& f) {
  f("key", states.key);
  f("length", states.length);
  f("at", at);
}

void DeviceMemory::validate(Problems& problems) {
  problems.require(!states.key.empty() && !at.empty(), "needs a key, and the positions `at` which it writes");
  for (const int position : at)
    problems.require(position >= 0 && position < states.length, join("the text has no position ", position));
  const auto* device = object().find<Scene_Device>();
  if (!device) return problems.add("needs a Scene_Device beside it");
  problems.require(device->Type == Scene_Device::kCodeLock ? at.size() == 1 : device->hasSwitch(int(at.size())),
                   "`at` has more positions than the device has things to remember");
}

void DeviceMemory::started() {
  plain().setText(states.key, states.read());
  Scene_Device& device = object().get<Scene_Device>();
  for (const int position : at) {
    kept.push_back(states.isSet(position));
    if (device.Type == Scene_Device::kCodeLock)
      device.PassWord_on |= kept.back();
    else
      device.setSwitch(int(kept.size()), !kept.back());
  }
  device.Check_on = true;
}

void DeviceMemory::lateFrame() {
  const Scene_Device& device = object().get<Scene_Device>();
  for (std::size_t i = 0; i < kept.size(); ++i) {
    const bool one = device.Type == Scene_Device::kCodeLock ? device.PassWord_on : !device.isSwitchedOn(int(i) + 1);
    if (one == kept[i]) continue;
    kept[i] = one;
    states.set(at[i], one);
  }
}
