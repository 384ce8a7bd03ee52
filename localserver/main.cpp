#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "localserver/LocalServer.h"

int main(int count, char** arguments) {
    LocalServer::Options options;
    for (int i = 1; i < count; i++) {
        std::string name = arguments[i], value = i + 1 < count ? arguments[++i] : "";
        if (name == "--port" && !value.empty()) {
            options.port = std::atoi(value.c_str());
        } else if (name == "--data" && !value.empty()) {
            options.data = value;
        } else if (name == "--package" && !value.empty()) {
            options.package = value;
        } else {
            options.data.clear();
            break;
        }
    }
    if (options.data.empty()) {
        fprintf(stderr,
                "The game's server for this machine.\n"
                "usage: localserver --data DIR [--port N] [--package DIR]\n"
                "  --data     the folder for its data\n"
                "  --port     0, the default, selects a free port\n"
                "  --package  the packed game, whose tables contain the prices\n");
        return 2;
    }
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // before the server's threads start
    try {
        LocalServer server(options);
        printf("%s\n", server.Address().c_str());
        fflush(stdout);
        int signal;
        sigwait(&signals, &signal);
    } catch (const std::exception& error) {
        fprintf(stderr, "localserver: %s\n", error.what());
        return 1;
    }
}
