#include "src/net/protocolno.h"

namespace game::protocolno {

std::string nameOf(int number) {
    switch (number) {
        // The build writes them out of the list in the header, see names.cmake.
#include "net/messageNames.inc"
        default: return std::to_string(number);
    }
}

}  // namespace game::protocolno
