#pragma once

#include <map>
#include <string>

#include "engine/data/Value.h"

namespace practice {

/// How a server speaks where nothing says how it must: other people's servers are free there, and
/// the game must not have grown used to this one. Of a manner that it has not it promises nothing.
struct Manner {
    /// When a player is told what his request has changed.
    enum class News {
        /// As its feature tells it, mostly after the answer.
        AsItComes,
        BeforeTheAnswer,
        AfterTheAnswer,
        /// Half a second after it happened.
        Late,
    };
    News news = News::AsItComes;
    /// Numbers are sent as texts.
    bool writesNumbers = false;
    /// Who enters the game is told what he has when he already stands in his town.
    bool listsAfterTown = false;
    /// A monster may get the number of one that is dead.
    bool numbersAnew = false;

    /// Those that are tried, by their names.
    static const std::map<std::string, Manner>& all();
};

/// The same with every number as a text.
engine::Value written(const engine::Value& value);

}  // namespace practice
