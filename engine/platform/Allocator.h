#pragma once

// Memory that is fresh from the system costs a fault for every page, which takes longer than
// decoding the picture that is to fill it. So within a scene what one screen or frame has let go is
// kept for the next, and between two scenes it is handed back. Allocators other than glibc's see to
// this themselves.

namespace engine {

/// From now on the room of all but the largest pictures is used again, by whichever thread. To be
/// called before there are other threads.
void keepFreedMemory();

/// Hands all that is not in use back to the system.
void returnFreedMemory();

}  // namespace engine
