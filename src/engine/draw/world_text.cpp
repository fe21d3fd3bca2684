/*
 * Sets a text into the world at its object's pose: inView() estimates the reach without a layout,
 * and paint() measures the text to centre it vertically before font::paint() draws it.
 */
#include "engine/draw/world_text.h"

#include "engine/draw/font.h"

namespace engine {

static const ComponentName name("worldText", detail::creatable<WorldText>());

void WorldText::fields(Fields& f) {
  f("text", text);
  f("size", size);
  f("colour", colour);
  f("outline", outline);
  f("outlineColour", outlineColour);
  f("bold", bold);
  f("align", align, {"left", "centre", "right"});
  f("width", width);
}

bool WorldText::inView(const Painter& painter) const {
  if (text.empty() || colour.a <= 0) return false;
  // The length is in bytes, and a common Chinese character has three in UTF-8, so 12 bytes reach 5
  // sizes.
  const float reach = size * (1 + float(text::withoutTags(text).size()) / 3) * std::abs(object().scale().y);
  return painter.sees(object().place(), align == Align::Centre ? reach / 2 : reach);
}

void WorldText::paint(Painter& painter) {
  const Pose pose = object().drawnPose();
  const TextStyle style{size, colour, outline * size, outlineColour, bold, align};
  const Frame axes = Frame::of(pose.place, pose.scale * 2, pose.angle);
  const float height = text::measure(text, style, width).y;
  // The place is the left end, middle or right end of the width, according to the alignment.
  const Vec2 corner = pose.place - axes.right * (width * float(align) / 2) + axes.up * (height / 2);
  font::paint(painter, text, style, width, corner, axes.right, -axes.up, false);
}

}  // namespace engine
