#pragma once
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <string>

#include "tests/Programs.h"

/// Reserves a free port for a server that is started again and again: nobody else gets it in between.
class KeptPort {
public:
    KeptPort() : m_socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        int on = 1;  // set like the server's, which can then listen here all the same
        setsockopt(m_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(m_socket, reinterpret_cast<sockaddr*>(&address), size), 0);
        EXPECT_EQ(getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size), 0);
        m_number = ntohs(address.sin_port);
    }
    KeptPort(const KeptPort&) = delete;
    ~KeptPort() { close(m_socket); }

    int Number() const { return m_number; }

private:
    int m_socket, m_number;
};

/// The server in a separate process, which a test can kill. After a restart it has the same data and address.
class ServerProcess {
public:
    explicit ServerProcess(std::string data, std::string package = {})
        : m_data(std::move(data)), m_package(std::move(package)) {}
    ServerProcess(const ServerProcess&) = delete;
    ~ServerProcess() { Kill(); }

    /// Returns its address once it accepts calls.
    std::string Start() {
        int pipes[2];
        EXPECT_EQ(pipe(pipes), 0);
        std::string program = ProgramPath("localserver"), port = std::to_string(m_port.Number());
        m_process = fork();
        if (m_process == 0) {
            dup2(pipes[1], 1);
            execl(program.c_str(), "localserver", "--port", port.c_str(), "--data", m_data.c_str(),
                  m_package.empty() ? nullptr : "--package", m_package.c_str(), nullptr);
            _exit(1);
        }
        close(pipes[1]);
        char line[100] = "";
        ssize_t length = read(pipes[0], line, sizeof line - 1);
        close(pipes[0]);
        EXPECT_GT(length, 1) << "the server didn't start";
        return std::string(line, length > 0 ? size_t(length) - 1 : 0);
    }
    void Kill() {
        if (m_process <= 0) return;
        kill(m_process, SIGKILL);
        waitpid(m_process, nullptr, 0);
        m_process = 0;
    }

private:
    const std::string m_data, m_package;
    const KeptPort m_port;
    pid_t m_process = 0;
};
