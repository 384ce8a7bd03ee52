#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"

/// What the game's operator sets: addresses, and keys of other services. An address that begins with "/" is
/// on the game's own server.
struct Deployment {
    std::string timeService = "/time";
    std::string timeFallback = "/mvc/ping";  // any page whose response carries a date
    std::string cloudKeys = "/cloud/";       // hands out keys for the storage of players' saves
    std::string cloudStorage = "/storage/", cloudBucket = "saves";
    bool cloudAtSupport = false;          // players' saves are on the support server instead
    std::string eventServer = "/event/";  // with one folder for players and one for event developers
    std::vector<std::string> logServers = {"/log/act/main", "/log/act/golden", "/log/act/ads",
                                           "/log/act/action", "/log/act/goal"};
    // Used when the server's settings ask for them; in the same order.
    std::vector<std::string> oldLogServers = {"/app/netlog", "/app/netlog_golden", "/app/netlog_ironsource",
                                              "/app/netlog_action", "/app/netlog_goal"};
    std::string measures = "/measures";  // receives purchases, and play events from developers' devices
    std::string eventCollector = "/measures/events";
    std::string eventSandbox = "/measures/events";  // for testing the event collector
    std::string supportServer, reportServer;  // for saves and for failure reports; empty: the game's own
    std::string dataPolicyServer;             // sends players copies of their data; none yet
    std::string sharedSecret, dataPolicySecret;
    std::string attributionToken, revenueToken;
    std::string publisherAppId;                                 // names the game to the publisher's services
    Map<std::string, std::string> eventTokens;                  // by the event's name
    std::string feedbackAddress;                                // for feedback by mail
    std::string customerServiceNumber, customerServiceAddress;  // a QQ number, and a mail address
    std::string tipsPage = "/tips.html";
    std::string invitePage;                                            // where friends can learn of the game
    std::string discussionPage;                                        // where players talk to each other
    std::string termsPage = "/yhxy.html", privacyPage = "/yszc.html";  // what players agree to
    // Where the pictures of offers used to be, and the faster server that has copies of them; may be empty.
    std::string oldImageServer, imageNetwork;
    // Where the pictures of live events used to be, and where they are now.
    std::string oldEventServer, eventPictures;
    std::string storePage = "market://details?id=";  // of apps in the device's store; the app's name follows
    std::string testServer, adminServer;             // with pages for developers; empty: the game's own

    static void Describe(Fields<Deployment>& fields) {
        fields.Add<&Deployment::timeService>()
            .Add<&Deployment::timeFallback>()
            .Add<&Deployment::cloudKeys>()
            .Add<&Deployment::cloudStorage>()
            .Add<&Deployment::cloudBucket>()
            .Add<&Deployment::cloudAtSupport>()
            .Add<&Deployment::eventServer>()
            .Add<&Deployment::logServers>()
            .Add<&Deployment::oldLogServers>()
            .Add<&Deployment::measures>()
            .Add<&Deployment::eventCollector>()
            .Add<&Deployment::eventSandbox>()
            .Add<&Deployment::supportServer>()
            .Add<&Deployment::reportServer>()
            .Add<&Deployment::sharedSecret>()
            .Add<&Deployment::dataPolicySecret>()
            .Add<&Deployment::dataPolicyServer>()
            .Add<&Deployment::attributionToken>()
            .Add<&Deployment::revenueToken>()
            .Add<&Deployment::publisherAppId>()
            .Add<&Deployment::eventTokens>()
            .Add<&Deployment::feedbackAddress>()
            .Add<&Deployment::customerServiceNumber>()
            .Add<&Deployment::customerServiceAddress>()
            .Add<&Deployment::tipsPage>()
            .Add<&Deployment::invitePage>()
            .Add<&Deployment::discussionPage>()
            .Add<&Deployment::termsPage>()
            .Add<&Deployment::privacyPage>()
            .Add<&Deployment::oldImageServer>()
            .Add<&Deployment::imageNetwork>()
            .Add<&Deployment::oldEventServer>()
            .Add<&Deployment::eventPictures>()
            .Add<&Deployment::storePage>()
            .Add<&Deployment::testServer>()
            .Add<&Deployment::adminServer>();
    }
    static const Deployment& Get();
};
