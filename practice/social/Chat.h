#pragma once

#include <cstdint>
#include <string>

namespace practice {

class Server;

// `speaker` is a saved role or a resident. His name and rank come from the server's own record. Nobody
// hears a line without words.

void sayInWorld(Server& server, std::int64_t speaker, const std::string& words);
/// To the members who play. Speaker 0 makes it a notice of the guild.
void sayInGuild(Server& server, std::int64_t guildId, std::int64_t speaker,
                const std::string& words);
/// Is lost on a listener who does not play.
void whisper(Server& server, std::int64_t speaker, std::int64_t listener, const std::string& words);

}  // namespace practice
