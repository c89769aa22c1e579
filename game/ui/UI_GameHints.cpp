/*
 * Shows tips as the pages of a pager. A tip's number gives its text keys and its picture's name,
 * and the atlas decides which numbers from 0 to 99 exist. Random, continued and complete lists all
 * go through show(), which drops numbers without a picture before it builds the pages.
 */
#include "game/ui/UI_GameHints.h"

#include "engine/assets/Atlases.h"
#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/ui/widgets/GridRows.h"

#include <boost/algorithm/string/replace.hpp>
#include <fmt/core.h>

COMPONENT(UI_GameHints)
COMPONENT(UI_GameHintsDetailNode)

std::string UI_GameHintsDetailNode::pictureOf(int tip) {
    // Padded to four digits: tip 7 is TIP0007.
    return fmt::format("TIP{:04}", tip);
}

void UI_GameHintsDetailNode::show(int tip) {
    titleLabel->setText(localised(fmt::format("[[tips_{}_title]]", tip)));
    std::string text = localised(fmt::format("[[tips_{}_description]]", tip));
    hintsDetailLabel->setText(boost::replace_all_copy(text, "\\,", ",")); // as the texts' tables write them
    hintsSprite->setSprite("tips", pictureOf(tip));
}

std::vector<int> UI_GameHints::existingTips() const {
    std::vector<int> tips;
    if (auto atlas = world().service<Atlases>().find("tips"))
        for (int tip = 0; tip < 100; ++tip)
            if (atlas->find(UI_GameHintsDetailNode::pictureOf(tip))) tips.push_back(tip);
    return tips;
}

void UI_GameHints::showRandom(int count) {
    auto tips = existingTips();
    std::ranges::shuffle(tips, world().service<Random>());
    // A negative count becomes 0 and a large one is cut to the tips there are, so resize() never
    // adds entries.
    tips.resize(std::min(tips.size(), static_cast<std::size_t>(std::max(count, 0))));
    show(tips);
}

void UI_GameHints::continueFrom(const UI_GameHints& other) {
    show(other._tips);
    // Comes after show(), which builds the pages to turn to.
    pager->show(other.pager->page());
}

void UI_GameHints::show(const std::vector<int>& tips) {
    auto existing = existingTips();
    _tips = tips;
    std::erase_if(_tips, [&](int tip) { return std::ranges::find(existing, tip) == existing.end(); });
    pager->show<UI_GameHintsDetailNode>("GameHintsPage", _tips, [](auto& page, int tip) { page.show(tip); });
    pager->scrollView->setTouchable(_tips.size() > 1);
}
