#pragma once

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "practice/role/Role.h"
#include "src/rules/items/ItemCatalogue.h"
#include "src/rules/items/ItemRecord.h"

namespace practice {

/// Whether the role has the profession and the level for that piece.
bool canWear(Role& role, const game::EquipmentRow* piece);

/// What a role carries in its bag and wears, while a request changes it. Nothing is kept and nobody
/// is told before `settle`, so a request that proves impossible halfway leaves no trace. What the
/// tables lack lies apart: it takes no cell, no client hears of it, and it is back with its row.
class Belongings {
public:
    using Item = game::ItemRecord;
    using Place = game::ItemPlace;
    using Items = std::map<int, Item>;

    static constexpr int Grids = 45;
    static constexpr int Slots = 8;

    /// What happens to a piece in "finds" once the role has the level for it. An older world says 1
    /// of all of them, also of what he has made himself.
    enum Find { OnlyOffered = 1, PutOnOrSold = 2 };

    explicit Belongings(Role& role);

    const game::ItemCatalogue catalogue;

    const Items& bag() const& { return mBag.items; }
    Items bag() && { return std::move(mBag.items); }
    /// What lies there; an empty record when nothing does.
    Item at(const Place& place) const;
    /// How many of an item lie in the bag.
    int count(int itemId) const;
    int mostInOneGrid(int itemId) const;
    /// The first one; 0 when the bag is full.
    int freeGrid() const;
    /// Whether an update has taken that item out of the tables.
    bool isGone(int itemId) const;
    /// Keeps for the role what `isGone`.
    void setApart(const Item& item) { mApart.push_back({{}, item}); }
    /// A record without a count leaves the place empty.
    void put(const Place& place, const Item& item);

    /// Takes so many out of the bag, of any of these items, the first ones first. False when there
    /// are too few.
    bool spend(const std::vector<int>& itemIds, int count);
    /// The same for each of a list of materials.
    bool spendAll(const std::vector<game::ItemCount>& materials);
    /// Lays so many into the bag. False when it is too full, or when there is no such item.
    bool add(int itemId, int count);
    /// Puts on a new piece that the role can wear, if its place is bare. If one of the same line is
    /// worn there, the role keeps the better of the two at the level that the smith has given it,
    /// and the price of the other is added to what he earns; so nobody has to carry what he has
    /// outgrown. False when the piece has to go into the bag, as it does when the worn one has
    /// steps: they lead to what only that one can be forged into.
    bool putOnOrSell(int itemId, Value& earned);
    /// Tells what was put on and sold: after a fight in the town, after a sweep when its rounds have
    /// been shown. Comes last, since of many notices only the newest are seen.
    void tellPutOn();
    /// The next `settle` at which he can wear that piece offers it, though it isn't new; nobody puts
    /// it on or sells it for him.
    void onlyOffer(int itemId);
    /// The same for all that the bag has for this place of the body, and that he can wear by now.
    void offerFor(int location);
    /// For ready-made heroes: so many times each of these materials that the bag has none of.
    void provide(const std::vector<game::ItemCount>& materials, int times = 10);
    /// Every kind together and in the bag's order.
    void collate();

    /// Grid to what lies there now, for all that changed.
    Value bagChanges() const { return mBag.changes(); }
    void keep();
    /// Keeps everything and tells the client what changed. New pieces are recommended.
    void settle();

private:
    struct Shelf {
        Items items;
        std::set<int> changed;
        void put(int index, const Item& item);
        Value changes() const;
    };
    /// Sets apart what `isGone`, and brings back what is there again, as far as there is room.
    void sortOut();
    /// Whether the smith turns that piece into the better one, step by step. Also when they are the
    /// same.
    bool becomes(int itemId, int better) const;
    /// Tells for each place of the body which new piece is better than what the role wears there.
    /// What is too high for the role waits until it has the level: that is kept in "finds".
    void recommend();
    /// Recommends the best of these pieces for each place, and gives those that are too high yet.
    Value offer(const Value& finds);
    static Items read(const Value& kept);
    static Value written(const Items& items);

    Role& mRole;
    Shelf mBag;
    Shelf mWorn;
    /// What lies apart, and where it was.
    std::vector<std::pair<Place, Item>> mApart;
    /// Their ids.
    std::set<int> mNewPieces;
    /// Their ids too.
    std::vector<int> mPutOn;
    std::vector<int> mSold;
};

}  // namespace practice
