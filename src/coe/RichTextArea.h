#pragma once
#include "coe/RichTextField.h"
#include "coe/ScrollPane.h"

namespace coe {

// A rich text that is dragged and thrown with a finger. The field is as high as its text, and the pane
// scrolls it.
class RichTextArea : public ScrollPane {
public:
    RichTextArea() : ScrollPane(make<RichTextField>()) {}

    RichTextField* textField() const { return static_cast<RichTextField*>(maskContent()); }
    void addObjectFactory(const Ref<IHtmlObjectFactory>& factory) { textField()->addObjectFactory(factory); }

    void setText(std::string_view text);
    void setHtmlText(std::string_view markup);
    void appendText(std::string_view text);
    void appendHtmlText(std::string_view markup);
    void appendParsedHtmlText(const Ref<HtmlText>& parsed);
    // To be called after changes to the field itself.
    void refresh() override;

    void setBackground(bool visible) { iTextBackground->setVisible(visible); }
    void setWidth(double width) override;
    void setHeight(double height) override;

protected:
    void onMade() override;
    void start() override;
    void finish() override;

private:
    void showSeen();

    Ref<DisplayObject> iTextBackground;
};

}  // namespace coe
