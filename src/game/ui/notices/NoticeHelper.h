#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "popups/ModalDialogDefinition.h"

class UiLabel;
class UiScrollView;

ENUM(NoticeScene, Login, Home)

/// News from the operators, and their policies. The server says whether there are any.
///
/// They are web pages, shown here as text. What can't be fetched can be read outside.
struct NoticeHelper {
    static constexpr const char* lastNotieShowedTime = "LAST_NOTICE_SHOWED_TIME";
    struct Statics {
        bool homeShown = false;  // in this run
        bool isDue = false;      // in the camp
        std::vector<Callback<void()>> onCloseEvent;
    };
    static Statics& S() { return Static<Statics>(); }

    /// Asks the server for news: none if there isn't any.
    static Task<std::optional<int>> AskForNotices();
    /// In the camp: asks whether the news should open by itself there.
    static Task<> RequestNotice();
    static Shared<ModalDialogDefinition> TakeDue();
    /// Whether the page opens by itself, according to the server's answer.
    static bool OpensByItself(NoticeScene scene, int flags);
    static void ShowNotice();
    /// Called once, when the next page is closed.
    static void RegisterCloseNotice(const Callback<void()>& callback) {
        S().onCloseEvent.push_back(callback);
    }
    /// Opens a page of the game's server in the device's browser, or here if there is none.
    static void ShowOutside(const std::string& title, const std::string& page);
    static void ShowYSZC(const std::string& title, const std::string& fileName);
};

class NoticePageDefinition : public ModalDialogDefinition {
public:
    NoticePageDefinition(std::string title, std::string address);
    std::string Title, Address;
    bool IsInPackage = false;  // whether the address is that of a file
};

class NoticeInit : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDestroy() override;
    static void Describe(Fields<NoticeInit>& fields);

private:
    void OnBlankClick();
    void OpenOutside();
    Task<> ReadPage();

    Shared<NoticePageDefinition> m_page;
    Ref<UiLabel> Title, m_words;
    Ref<UiScrollView> m_scroll;
    Ref<Node> m_outside;
};
