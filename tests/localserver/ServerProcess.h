#pragma once
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <string>

#include "tests/Programs.h"

/// The server in a process of its own, which a test can kill. Started again, it has its old data and address.
class ServerProcess {
public:
    explicit ServerProcess(std::string data, std::string package = {})
        : m_data(std::move(data)), m_package(std::move(package)) {}
    ServerProcess(const ServerProcess&) = delete;
    ~ServerProcess() { Kill(); }

    /// Answers its address once it can be called.
    std::string Start() {
        int pipes[2];
        EXPECT_EQ(pipe(pipes), 0);
        std::string program = ProgramPath("localserver");
        m_process = fork();
        if (m_process == 0) {
            dup2(pipes[1], 1);
            execl(program.c_str(), "localserver", "--port", m_port.c_str(), "--data", m_data.c_str(),
                  m_package.empty() ? nullptr : "--package", m_package.c_str(), nullptr);
            _exit(1);
        }
        close(pipes[1]);
        char line[100] = "";
        ssize_t length = read(pipes[0], line, sizeof line - 1);
        close(pipes[0]);
        EXPECT_GT(length, 1) << "the server doesn't start";
        std::string address(line, length > 0 ? size_t(length) - 1 : 0);
        m_port = address.substr(address.rfind(':') + 1);
        return address;
    }
    void Kill() {
        if (m_process <= 0) return;
        kill(m_process, SIGKILL);
        waitpid(m_process, nullptr, 0);
        m_process = 0;
    }

private:
    std::string m_data, m_package, m_port = "0";
    pid_t m_process = 0;
};
