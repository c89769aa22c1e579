/*
 * Turns an HTML page into a flat list of rows made from pooled templates. load() starts fetch(),
 * which reads the file on a worker, lets Reader parse it into blocks and fills one row per block.
 * The loaded signal tells how it ended, and a tap on a link goes through follow(), either to the
 * system's browser or out as a message.
 */
#include "game/hub/PageView.h"

#include "engine/base/Log.h"
#include "engine/device/System.h"
#include "engine/scene/Jobs.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/core/AddressText.h"
#include "game/core/WholeFile.h"
#include "game/ui/PoolHelper.h"

#include <libxml/HTMLparser.h>

COMPONENT(PageView)

namespace {
struct Block {
    std::string row, text, link; // a template, what it says or shows, and where it leads
};

// Good for one page, since read() moves the collected blocks out.
class Reader {
public:
    explicit Reader(std::string language) : _language(std::move(language)) {}
    std::vector<Block> read(const std::string& page) {
        // The parser copes with broken markup, and NONET keeps it from loading anything over the
        // network. The pointer frees the whole tree, so text has to be copied into the blocks
        // before read() returns.
        std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> parsed(
            htmlReadMemory(page.data(), static_cast<int>(page.size()), nullptr, "UTF-8",
                           HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_NONET),
            xmlFreeDoc);
        if (parsed) read(xmlDocGetRootElement(parsed.get()));
        for (auto& block : _blocks)
            if (block.text.ends_with(' ')) block.text.pop_back();
        return std::move(_blocks);
    }

private:
    static std::string attribute(xmlNode* node, const char* name) {
        // xmlGetProp returns a copy that the caller has to free, which the pointer does once the
        // string is built.
        std::unique_ptr<xmlChar, decltype(xmlFree)> value(xmlGetProp(node, reinterpret_cast<const xmlChar*>(name)),
                                                          xmlFree);
        return value ? reinterpret_cast<const char*>(value.get()) : "";
    }
    void read(xmlNode* node) {
        if (!node) return;
        if (node->type == XML_TEXT_NODE) return add(reinterpret_cast<const char*>(node->content));
        if (node->type != XML_ELEMENT_NODE) return;
        std::string_view tag = reinterpret_cast<const char*>(node->name);
        // The language on the html tag is ignored; otherwise a page marked as a whole with another
        // language would come out empty. On inner elements it drops the element with everything
        // inside it.
        std::string language = tag == "html" ? "" : attribute(node, "lang");
        if (tag == "title" || tag == "script" || tag == "style" || (!language.empty() && language != _language)) return;
        static const std::map<std::string_view, std::string> rows{{"h1", "PageHeading"}, {"h2", "PageHeading"},
                                                                  {"p", "PageText"},     {"li", "PageItem"},
                                                                  {"a", "PageLink"},     {"img", "PagePicture"}};
        auto row = rows.find(tag);
        // Blocks don't nest: a link inside a paragraph begins a row of its own. For a picture the
        // text starts as its src, which fetch() later uses as the sprite's name.
        if (row != rows.end()) _blocks.push_back({row->second, attribute(node, "src"), attribute(node, "href")});
        bool bold = tag == "b" || tag == "strong";
        if (bold) add("[b]");
        for (auto* child = node->children; child; child = child->next) read(child);
        if (bold) add("[/b]");
    }
    void add(std::string_view text) { // blanks and line breaks count as one blank
        // Text before the first known tag has no row to go to and is dropped.
        if (_blocks.empty()) return;
        auto& said = _blocks.back().text;
        // " Two\n  words " becomes "Two words ": blanks at the start are skipped, a run of them
        // gives one, and the last is removed at the end of read().
        for (char letter : text)
            if (!std::isspace(static_cast<unsigned char>(letter)))
                said += letter;
            else if (!said.empty() && said.back() != ' ')
                said += ' ';
    }
    std::string _language;
    std::vector<Block> _blocks;
};
} // namespace

void PageView::load(std::string address) {
    start(fetch(std::move(address)), "fetch");
}

Routine PageView::fetch(std::string address) {
    constexpr std::string_view local = "file://";
    // The old rows go before reading begins, so a page that fails leaves the view empty.
    PoolHelper::DespawnChildren(PoolType::UI, blocks->object());
    std::optional<std::string> page;
    if (address.starts_with(local))
        page = co_await onWorker([file = unescaped(address.substr(local.size(), address.find('?') - local.size()))] {
            return readWholeFile(file);
        });
    if (!page) co_return loaded(false);
    for (auto& block : Reader(world().service<TextStore>().language()).read(*page)) {
        auto* row = PoolHelper::QuickSpawn(PoolType::UI, block.row, &blocks->object());
        if (!row) continue;
        // A child named caption comes first, then a label on the row itself, then a sprite, so a
        // template needs just one of them.
        if (auto* caption = row->find("caption"))
            caption->component<Label>()->setText(block.text);
        else if (auto* text = row->component<Label>())
            text->setText(block.text);
        else if (auto* picture = row->component<Sprite>())
            picture->setSprite("banners", block.text);
        // The handler takes its own copy of the link, because the block is gone after the loop.
        if (auto* link = row->component<TouchArea>()) link->clicks.set([this, to = block.link] { follow(to); });
    }
    blocks->reposition();
    view->toStart();
    loaded(true);
}

void PageView::follow(const std::string& link) {
    constexpr std::string_view scheme = "game:";
    if (link.starts_with("http://") || link.starts_with("https://")) return System::GetInstance().openPage(link);
    if (!link.starts_with(scheme)) return;
    auto question = std::min(link.find('?'), link.size());
    // "game:open?id=5&x" sends the command "open" with id as "5" and x as an empty text. For an
    // entry without '=' the key is the whole entry, and min() keeps the start of the value within
    // it.
    Message arguments;
    for (auto at = question + 1; at < link.size();) {
        auto end = std::min(link.find('&', at), link.size());
        std::string entry = link.substr(at, end - at), key = entry.substr(0, entry.find('='));
        arguments[key] = unescaped(std::string_view(entry).substr(std::min(key.size() + 1, entry.size())));
        at = end + 1;
    }
    message(link.substr(scheme.size(), question - scheme.size()), arguments);
}
