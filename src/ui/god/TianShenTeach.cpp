/*
 * Lets one god teach another a skill, after showing what it costs and how likely it is. Each
 * answer starts the next request: the student's skills lead to the list of gods, that to a teacher
 * and his skills, and those to the figures. A finished sparring starts the chain again from the
 * student. Answers can come after the player has moved on, so they are checked against the gods
 * and the skill in view, and knownSince_ holds back sparring until the teacher's skills are there.
 */
#include "ui/god/TianShenTeach.h"

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "stage/loop/Clock.h"
#include "tooltip/TooltipManager.h"
#include "ui/god/GodRows.h"
#include "ui/helpLines.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using tooltip::TooltipManager;

namespace {
constexpr int toLook = 0, toSpar = 1;
constexpr const char* thirdTier = "#0000cc";
}  // namespace

void TianShenTeach::onMade() {
    PanelScreen::onMade();
    hearAnswer(CsKeys::ACMD_MY_SKILLS, CsKeys::QCMD_MY_SKILLS, {this, &TianShenTeach::onSkills});
    hearAnswer(CsKeys::ACMD_MY_GODS, CsKeys::QCMD_MY_GODS, {this, &TianShenTeach::onGods});
}

void TianShenTeach::setData(const Value& student, const std::string& skill) {
    student_.god = student;
    skill_ = skill;
    reopen();
}

void TianShenTeach::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    // makeSide() returns a side without a god, but setData() may have set the student before the
    // panel was built. He is kept aside and put back.
    const Value student = student_.god;
    student_ = makeSide("student");
    student_.god = student;
    teacher_ = makeSide("teacher");
    skillIcon_ = placeIcon(*panel_, "skill");
    deposit_ = make<coe::MobileCheckBoxCtrl>(panel_->need<Clip>("cb"));
    makeTeacherList();
    onTap(*panel_, "teacher_h.img",
          {this, "teachers", [this](Event&) { teacherList_->setVisible(!teacherList_->visible()); }});
    onTap(*panel_, "qie_cuo_btn", {this, &TianShenTeach::onSpar});
    if (auto* help = panel_->find<DisplayObject>("btnHelp"))
        TooltipManager::inst().mountHelp(help, helpLines("tian_shen_help_teach"));
}

TianShenTeach::Side TianShenTeach::makeSide(const std::string& name) {
    // A tap on a skill of either side chooses it for the lesson.
    auto* head = panel_->need<Container>(name + "_h");
    Side side{head, placeIcon(*head, "img", 1),
              make<GodSkills>(*panel_->need<Container>(name + "_s"),
                              [this](const std::string& skill) { chooseSkill(skill); })};
    side.picture->setTakesPointer(false);
    return side;
}

// The list takes the place of a placeholder from the art, with a margin inside it: a place of 200
// by 300 leaves 190 by 290 for the rows. It stays hidden until the teacher's picture is tapped.
void TianShenTeach::makeTeacherList() {
    constexpr double margin = 5;
    constexpr int wheelStep = 45;
    const Ref<DisplayObject> place = panel_->need<DisplayObject>("mcPlaceHolder");
    Ref<DisplayObject> background = core::SwfLib::createObject("浮动框背景", "ui_common");
    background->setWidth(place->width());
    background->setHeight(place->height());
    teachers_ = make<coe::ListView>();
    teachers_->setItemClass<GodCardsListItem2>();
    teachers_->setBackground(false);
    teachers_->scrollPane()->setStep(wheelStep);
    teachers_->setPosition(margin, margin);
    teachers_->setWidth(place->width() - 2 * margin);
    teachers_->setHeight(place->height() - 2 * margin);
    teachers_->listen(coe::ItemEvent::CLICK, {this, "teacher", [this](Event&) {
                                                  teacherList_->setVisible(false);
                                                  chooseTeacher();
                                                  // The player chose this teacher himself, so onSpar()
                                                  // needs no extra moment for him.
                                                  movedUp_ = false;
                                              }});
    teacherList_ = make<Sprite>();
    teacherList_->add(background);
    teacherList_->add(teachers_);
    teacherList_->setPosition(place->x(), place->y());
    teacherList_->setVisible(false);
    panel_->replace(place.get(), teacherList_);
}

void TianShenTeach::show(const Side& side, const char* role) {
    side.picture->setIconSrc(godKind(side.god));
    showName(*side.head, side.god, side.god.record() ? nameMarkup(side.god, thirdTier) : "");
    fill(*side.head, {{"type_txt", Texts::text(role)}});
}

void TianShenTeach::refresh() {
    show(student_, "tian_shen_student");
    student_.skills->show({});
    chooseSkill(skill_);
    // chooseSkill() clears the figures only for a different skill. Here it gets skill_ itself, so
    // they have to be cleared separately.
    clearFigures();
    withDeposit_ = 0;
    knownSince_ = never;
    askSkills(student_);
}

void TianShenTeach::askSkills(const Side& side) { ask(CsKeys::QCMD_MY_SKILLS, {}, ofGod, side.god["rid"].str()); }

// Skill lists are also asked for others, and only those of the two gods in view count. An empty
// tgr is refused first, or it could match a side that has no god.
bool TianShenTeach::isMyAnswer(int message, const Value& data) {
    if (message != CsKeys::ACMD_MY_SKILLS) return true;
    const std::string god = data["tgr"].str();
    return data["tp"].integer() == ofGod && !god.empty() &&
           (god == student_.god["rid"].str() || god == teacher_.god["rid"].str());
}

// The student's list leads on to the gods. The teacher's is the last thing needed before sparring,
// so the clock for onSpar() starts with it.
void TianShenTeach::onSkills(const Value& list) {
    if (list["tgr"].str() == student_.god["rid"].str()) {
        student_.skills->show(list["sks"]);
        return askUncovered(CsKeys::QCMD_MY_GODS, {});
    }
    teacher_.skills->show(list["sks"]);
    knownSince_ = Clock::running();
    askFigures();
}

// The selection stays at its index, so when a teacher is gone the next one moves into his place.
// If he was the last of five, index 4 is now past the end and becomes 3. taught is kept from
// before chooseTeacher() replaces the teacher; movedUp_ is set only when there was one and another
// now stands there.
void TianShenTeach::onGods(const Value& gods) {
    auto others = make<List>();
    for (const Value& god : allGods(gods))
        if (god["rid"] != student_.god["rid"]) others->add(god);
    const int before = teachers_->selectedIndex();
    const Value taught = teacher_.god["rid"];
    fillRows(*teachers_, others);
    // In place of one who is gone from the end.
    if (before >= teachers_->itemCount()) teachers_->setSelectedIndex(teachers_->itemCount() - 1);
    chooseTeacher();
    movedUp_ = !taught.isNothing() && teacher_.god["rid"] != taught;
}

void TianShenTeach::chooseTeacher() {
    const auto* row = teachers_->getItem<GodCardsListItem2>(teachers_->selectedIndex());
    teacher_.god = row ? row->data() : Value();
    // Until his own skills arrive, a tap to spar does nothing.
    knownSince_ = never;
    show(teacher_, "tian_shen_teacher");
    teacher_.skills->show({});
    if (row) askSkills(teacher_);
}

void TianShenTeach::chooseSkill(const std::string& skill) {
    // Figures belong to one skill, so they go when another is chosen.
    if (skill != skill_) clearFigures();
    skill_ = skill;
    skillIcon_->setIconSrc(skill);
    if (skill.empty())
        TooltipManager::inst().unmount(skillIcon_.get());
    else
        TooltipManager::inst().mountSkill(skillIcon_.get(), core::Defs::getDef("skill", skill));
}

void TianShenTeach::clearFigures() {
    fill(*panel_, {{"bao_xian_jin", ""}, {"progress_txt", ""}, {"cheng_gong_lv", ""}});
}

void TianShenTeach::askFigures() {
    if (skill_.empty()) return;
    // The lesson is remembered with the request; if either god or the skill has changed by the
    // time of the answer, the figures are dropped.
    const Lesson asked = lesson();
    const auto shown = [this, asked](const Value& result) {
        if (asked == lesson()) showFigures(result);
    };
    askUncovered(CsKeys::QCMD_GOD_QIECUO_SKILL, {this, "figures", shown}, toLook, withDeposit_, asked.student,
                 asked.teacher, asked.skill);
}

// Without a ratio the cost and the odds read 0 and the progress is blank; a ratio of 35 reads
// "35%".
void TianShenTeach::showFigures(const Value& result) {
    const bool possible = result["ratio"].truthy();
    fill(*panel_, {{"bao_xian_jin", (possible ? result["xianbi"].str("0") : "0") + Texts::text("xian_bi")},
                   {"progress_txt", possible ? outOf(result["score"], result["max"]) : ""},
                   {"cheng_gong_lv", (possible ? result["ratio"].str() : "0") + "%"}});
}

void TianShenTeach::onSpar() {
    if (!teacher_.god.record() || !student_.god.record() || skill_.empty())
        return core::GamePort::inst().alert(Texts::text("tian_shen_txt1"));
    // A second tap was meant for the one who has taught, not for the next in his place.
    constexpr double moment = 1000;
    // While knownSince_ is infinite this always returns. After that it lets taps through at once,
    // or 1000 later for a teacher who moved up: known since 5000, he can spar from 6000.
    if (Clock::running() < knownSince_ + (movedUp_ ? moment : 0)) return;
    withDeposit_ = deposit_->checked() ? 1 : 0;
    const Lesson given = lesson();
    ask(CsKeys::QCMD_GOD_QIECUO_SKILL,
        {this, "sparred", [this, given](const Value& result) { onSparred(given, result); }}, toSpar, withDeposit_,
        given.student, given.teacher, given.skill);
}

// Whoever taught may be gone. Out of view, the gods' own windows see to it.
void TianShenTeach::onSparred(const Lesson& given, const Value& result) {
    // The figures need the whole lesson to be unchanged, but the chain starts again for the same
    // student even if teacher or skill is another by now, since the list of gods may have changed.
    const Lesson shown = lesson();
    if (given == shown) showFigures(result);
    if (isShowing() && given.student == shown.student) askSkills(student_);
}

}  // namespace ui
