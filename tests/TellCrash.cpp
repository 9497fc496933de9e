// A test that crashes once in a thousand runs can't be caught with a debugger. So every crash prints its call stack.
#include <execinfo.h>
#include <signal.h>
#include <unistd.h>

#include <initializer_list>

namespace {

void Tell(int signal) {
    void* calls[64];
    backtrace_symbols_fd(calls, backtrace(calls, 64), STDERR_FILENO);
    raise(signal);  // ends the program, since this function only takes the first one
}

const bool tells = [] {
    struct sigaction action {};
    action.sa_handler = Tell;
    action.sa_flags = int(SA_RESETHAND);
    for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGABRT}) sigaction(signal, &action, nullptr);
    return true;
}();

}  // namespace
