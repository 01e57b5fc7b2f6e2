#include "src/net/protocolno.h"

#include <map>

namespace game::protocolno {

std::string nameOf(int number) {
    // The build writes them out of the list in the header, see names.cmake.
    static const std::map<int, std::string> names = {
#include "net/messageNames.inc"
    };
    const auto found = names.find(number);
    return found == names.end() ? std::to_string(number) : found->second;
}

}  // namespace game::protocolno
