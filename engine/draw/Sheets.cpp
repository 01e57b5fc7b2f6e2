/*
 * Finds room for textures on sheets. A small picture takes a bordered area out of a shared sheet's
 * free list, a large one gets a sheet of exactly its size. The Place is held by the texture
 * itself, so its destructor gives the area back when the texture drops it. Textures that are new
 * or have a new version are queued in mChanged for whoever uploads them.
 */
#include "engine/draw/Sheets.h"

#include <algorithm>
#include <climits>

namespace engine {

namespace {

/// Textures up to this many pixels share a sheet.
constexpr int LargestShared = 512 * 512;
/// Room for the edge pixels, which are repeated round each picture for clean filtering.
constexpr int Border = 1;
constexpr int WhiteSide = 4;

// The white square in the corner is in neither free area, so no picture can cover it.
void clear(Sheet& sheet) {
    sheet.free = {{WhiteSide, 0, sheet.width - WhiteSide, WhiteSide},
                  {0, WhiteSide, sheet.width, sheet.height - WhiteSide}};
}

/// The corner of a free area of this size, borders included; false when there is none.
bool take(Sheet& sheet, int width, int height, Sheet::Area& area) {
    // The tightest fit keeps the large areas whole.
    const auto waste = [width, height](const Sheet::Area& free) {
        const int right = free.width - width, below = free.height - height;
        return right < 0 || below < 0 ? INT_MAX : std::min(right, below);
    };
    const auto best = std::ranges::min_element(sheet.free, {}, waste);
    if (best == sheet.free.end() || waste(*best) == INT_MAX) return false;
    const Sheet::Area whole = *best;
    sheet.free.erase(best);
    area = {whole.x, whole.y, width, height};

    // The rest is cut in two, so that the larger piece is as large as it can be.
    const int right = whole.width - width, below = whole.height - height;
    // On a fresh sheet 102 by 52 leaves 922 beside and 968 below, so the piece below gets the full
    // width, 1024 by 968, and the one beside is 922 by 52.
    const bool tall = right > below;
    const Sheet::Area beside = {whole.x + width, whole.y, right, tall ? whole.height : height};
    const Sheet::Area under = {whole.x, whole.y + height, tall ? width : whole.width, below};
    for (const Sheet::Area& rest : {beside, under})
        if (rest.width > 0 && rest.height > 0) sheet.free.push_back(rest);
    return true;
}

/// Joins the area with each free one that shares a whole edge with it, or sheets would crumble.
void giveBack(Sheet& sheet, Sheet::Area area) {
    for (auto free = sheet.free.begin(); free != sheet.free.end();) {
        const int left = std::min(area.x, free->x), top = std::min(area.y, free->y);
        const Sheet::Area both = {left, top,
                                  std::max(area.x + area.width, free->x + free->width) - left,
                                  std::max(area.y + area.height, free->y + free->height) - top};
        // Free areas don't overlap, so the box round two of them has just their summed size only
        // when they form a rectangle together.
        if (both.width * both.height == area.width * area.height + free->width * free->height) {
            area = both;
            sheet.free.erase(free);
            // The grown area may now fit one that was passed over before.
            free = sheet.free.begin();
        } else {
            ++free;
        }
    }
    sheet.free.push_back(area);
}

}  // namespace

Sheets::Place::~Place() {
    if (!sheet->shared) return;
    // The same border that put took off, or the edges would be lost to the sheet.
    giveBack(*sheet,
             {area.x - Border, area.y - Border, area.width + 2 * Border, area.height + 2 * Border});
    if (--sheet->users > 0) return;
    // With no user left the whole room is free again, however it was cut up.
    clear(*sheet);
    sheet->onCard.reset();
}

const Sheets::Place& Sheets::place(const std::shared_ptr<Texture>& texture) {
    auto* held = static_cast<Place*>(texture->onCard.get());
    // A place of another owner is replaced, which gives its area back to its old sheet. Since each
    // Place keeps its owner alive, a later Sheets can't get the same address and take it for its
    // own.
    if (held == nullptr || held->owner != mOwner) {
        const auto place = std::make_shared<Place>();
        const Size size = texture->size();
        put(*place, static_cast<int>(size.width), static_cast<int>(size.height), texture->format());
        place->owner = mOwner;
        place->version = texture->version();
        texture->onCard = place;
        held = place.get();
        mChanged.push_back(texture);
    } else if (held->version != texture->version()) {
        // The area stays the same; only the pixels are sent again.
        held->version = texture->version();
        mChanged.push_back(texture);
    }
    return *held;
}

const std::shared_ptr<Sheet>& Sheets::white() {
    // Any shared sheet has the white pixels, so the first will do, whatever its format.
    if (mShared.empty()) addShared(TextureFormat::Rgba8888);
    return mShared.front();
}

std::shared_ptr<Sheet> Sheets::addShared(TextureFormat format) {
    auto sheet = std::make_shared<Sheet>();
    sheet->width = sheet->height = SharedSide;
    sheet->format = format;
    sheet->shared = true;
    clear(*sheet);
    mShared.push_back(sheet);
    return sheet;
}

void Sheets::put(Place& place, int width, int height, TextureFormat format) {
    const int fullWidth = width + 2 * Border;
    const int fullHeight = height + 2 * Border;
    // The largest free area of a fresh sheet is 1020 high, so 1018 is the longest side that can
    // share. This is why the take after addShared below can't fail.
    if (width * height > LargestShared ||
        std::max(fullWidth, fullHeight) > SharedSide - WhiteSide) {
        place.sheet = std::make_shared<Sheet>();
        place.sheet->width = width;
        place.sheet->height = height;
        place.sheet->format = format;
        place.area = {0, 0, width, height};
        return;
    }
    Sheet::Area area{};
    for (const auto& sheet : mShared) {
        if (sheet->format == format && take(*sheet, fullWidth, fullHeight, area)) {
            place.sheet = sheet;
            break;
        }
    }
    if (!place.sheet) {
        place.sheet = addShared(format);
        take(*place.sheet, fullWidth, fullHeight, area);
    }
    ++place.sheet->users;
    place.area = {area.x + Border, area.y + Border, width, height};
}

}  // namespace engine
