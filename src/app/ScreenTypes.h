#pragma once

namespace game {

class UIMgr;

/// Makes every screen known by its name. Whoever writes a screen adds its line; a test finds those
/// that were forgotten.
void addScreenTypes(UIMgr& screens);

}  // namespace game
