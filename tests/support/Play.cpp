#include "support/Play.h"

#include "core/AccountInfo.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "support/Folders.h"

namespace test {

using namespace stage;
using core::CsKeys;
using core::GameLine;

// What leads into the game, without its screens: the first role logs in at once.
struct Play::Entry : Object, core::EntryPort, core::PlayerPort {
    explicit Entry(Play& play) : play(play) {}

    void doSelectRole() override { GameLine::inst().connectEntry(); }
    bool showing() override { return !inScene; }
    std::string id() override { return inScene ? play.role().id : ""; }
    Value roleData() override { return makeRecord({{"id", play.role().id}}); }

    void onRoles() { GameLine::inst().loginEnty(); }
    void onThings() { inScene = true; }

    Play& play;
    bool inScene = false;
};

Play::Play(std::initializer_list<const char*> libraries, int width, int height)
    : Toolkit(width, height, libraries), servers(make<practice::World>(built())), entry_(new Entry(*this)) {
    held_ = entry_;
    core::Texts::init();
    CsKeys::build();
    core::EntryPort::set(entry_);
    core::PlayerPort::set(entry_);
    servers->roles = {{"u1", "小龙"}, {"u2", "云儿"}};
    core::AccountInfo::key = practice::World::loginKey;
    GameLine& line = GameLine::inst();
    line.client().addACmdListener(CsKeys::ACMD_ROLES, {entry_, &Entry::onRoles});
    line.client().addACmdListener(CsKeys::ACMD_THINGS, {entry_, &Entry::onThings});
    line.setServer("127.0.0.1", servers->entry->port());
    line.connectEntry();
    if (!until([this] { return entry_->inScene; })) throw Error("the practice servers let nobody in");
    settle();
}

Play::~Play() {
    core::EntryPort::set(nullptr);
    core::PlayerPort::set(nullptr);
}

practice::Session& Play::session() {
    for (const auto& line : servers->lines)
        if (!line->sessions().empty()) return *line->sessions()[0];
    throw Error("nobody plays");
}

void Play::settle() {
    int frames = 0;
    until([&frames] { return ++frames > 20; });
}

void Play::cutLine() {
    session().close();
    settle();
}

void Play::alert(const std::string& text, const std::string&, std::function<void()> answer) {
    said.push_back(text);
    yes = std::move(answer);
    no = nullptr;
}

void Play::confirm(const std::string& question, std::function<void()> onYes, std::function<void()> onNo) {
    said.push_back(question);
    yes = std::move(onYes);
    no = std::move(onNo);
}

void Play::promptResult(const Value& result, bool) {
    if (std::string text = result["msg"].str(); !text.empty()) said.push_back(text);
}

}  // namespace test
