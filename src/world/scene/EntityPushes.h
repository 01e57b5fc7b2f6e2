#pragma once

namespace game {

/// Has all that the server says of who is on a map, and of how he fares, read and handed to the
/// running map. While none runs it is dropped: it was meant for the last one. The handlers are
/// plain functions, which end with the line's other handlers at logout.
void registerEntityPushes();

}  // namespace game
