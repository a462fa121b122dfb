/*
 * Carries out one operation that the server described. send takes the first way that fits: a
 * question to confirm, a form to fill in, the short request for fishing during auto-play, or the
 * plain request. The question, the form and the plain way all end in touch, which puts the
 * arguments in order and picks the command. The form lives in form_ and is made at the first send
 * that needs it.
 */
#include "ui/main/TouchRequest.h"

#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "ui/InputDialog.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

namespace {

using Strings = std::vector<Value>;

void request(int command, const Strings& arguments) { core::GameLine::inst().client().send(command, arguments); }

// To an NPC or corpse, or to the scene itself. What the player has filled in comes before the operation's own argument.
void touch(const Record& operation, const std::string& rid, const Strings& filledIn = {},
           int command = CsKeys::QCMD_TOUCH_NPC) {
    // For rid "n7", id "buy", a field "num" filled in with 3 and arg "x" the request is: n7, buy,
    // num, 3, arg, x. Without a rid it begins with the id.
    Strings arguments;
    if (!rid.empty()) arguments.push_back(rid);
    arguments.push_back(operation.str("id"));
    arguments.insert(arguments.end(), filledIn.begin(), filledIn.end());
    if (const std::string argument = operation.str("arg"); !argument.empty())
        arguments.insert(arguments.end(), {"arg", argument});
    // Without a rid there is no target, so the caller's command gives way to the one for the
    // scene.
    request(rid.empty() ? CsKeys::QCMD_TOUCH : command, arguments);
}

// What the player has to fill in for an operation.
class TouchForm : public InputDialog {
public:
    TouchForm(const Ref<Record>& operation, const std::string& rid) : operation_(operation), rid_(rid) {}

private:
    // Just one of input and choice is set. values belongs to choice and runs parallel to the
    // labels that it shows.
    struct Field {
        std::string id;
        TextField* input;  // or a choice between values
        coe::ComboBox* choice;
        std::vector<Value> values;
    };

    void onMade() override {
        InputDialog::onMade();
        const Value description = operation_->get("fms");
        setTitle(description["tl"].str());
        if (!description["caption"].str().empty()) {
            form()->newLine(false);
            form()->addText({}, {}, description["cap"].str());
            form()->newLine();
        }
        // The fields keep the order of the description, and submit sends them in that order.
        if (const List* fields = description["fds"].list())
            for (const Value& field : *fields) {
                if (!fields_.empty()) form()->newLine();
                addField(field);
            }
        addDefaultActions({this, &TouchForm::submit});
    }

    void addField(const Value& field) {
        constexpr int onlyDigits = 2;
        Field made{.id = field["id"].str(), .input = nullptr, .choice = nullptr, .values = {}};
        form()->addCapAligned(field["name"].str());
        if (const std::string choices = field["opt"].str(); !choices.empty()) {
            std::vector<Value> labels;
            for (const std::string& choice : game::UtilsStr::split(choices, ',')) {
                const size_t colon = choice.find(':');
                // A part without a colon is left out of values and labels alike, so that an index
                // means the same entry in both. "1:yes,2:no" gives the values 1 and 2 with the
                // labels yes and no; only the first colon divides.
                if (colon == std::string::npos) continue;
                made.values.push_back(choice.substr(0, colon));
                labels.push_back(choice.substr(colon + 1));
            }
            made.choice = form()->addComboBox(made.id, {}, labels);
        } else {
            made.input = form()->addInput(made.id, {}, field["dft"].str(), 0, Align::left,
                                          field["vtp"].integer() == onlyDigits ? coe::Form::INPUT_NUMBER : 0);
            made.input->setMaxLength(longestText);
        }
        fields_.push_back(std::move(made));
    }

    void submit() {
        Strings filledIn;
        // Each field adds two arguments, its id and its value, also when the value is empty, so
        // the pairs stay in step.
        for (const Field& field : fields_) {
            filledIn.push_back(field.id);
            // A negative index would become a huge size_t. It then fails the test against the
            // size, as an index past the end does, and an empty value is sent.
            const size_t chosen = field.choice ? field.choice->selectedIndex() : 0;
            if (field.input)
                filledIn.push_back(field.input->text());
            else
                filledIn.push_back(chosen < field.values.size() ? field.values[chosen] : Value(""));
        }
        hide();
        touch(*operation_, rid_, filledIn);
    }

    const Ref<Record> operation_;
    const std::string rid_;
    std::vector<Field> fields_;
};

}  // namespace

void TouchRequest::setData(const Ref<Record>& operation) {
    // A TouchForm keeps its operation and rid for life, so a form made for another operation can't
    // be used again. The next send makes a new one.
    if (data_ != operation) form_ = nullptr;
    data_ = operation;
}

void TouchRequest::setRid(const std::string& rid) {
    // The same holds for the target: the form would still send to the old rid.
    if (rid_ != rid) form_ = nullptr;
    rid_ = rid;
}

void TouchRequest::send() {
    if (!data_) return;
    const std::string question = data_->str("cf");
    // The question comes before the form: an operation with both is sent without filled-in values
    // once it is confirmed. The callback holds its own operation and rid, so a later setData or
    // setRid doesn't redirect it.
    if (!question.empty())
        return core::GamePort::inst().confirm(question, [operation = data_, rid = rid_] { touch(*operation, rid); },
                                              {});
    if (data_->record("fms")) {
        // Kept between sends, so that closing and opening it again finds the same fields.
        if (!form_) form_ = make<TouchForm>(data_, rid_);
        return form_->show();
    }
    // Auto-play fishes at the place that it was told.
    if (rid_.empty() && data_->str("id").starts_with("diaoyu") && mv::Player::inst().isGuaJiRunning())
        return request(CsKeys::QCMD_TOUCH, {data_->str("arg")});
    // A rid that begins with i takes the corpse command. An empty one gets the NPC command here,
    // which touch then replaces.
    touch(*data_, rid_, {}, rid_.starts_with('i') ? CsKeys::QCMD_TOUCH_CORPSE : CsKeys::QCMD_TOUCH_NPC);
}

}  // namespace ui
