/*
 * Runs the file functions on a worker of the Loop and reports their end as an event. The public
 * calls pack their arguments into a closure for begin, which hands it over and keeps the ticket
 * that marks the job as busy. The second closure takes over the result and tells the listeners.
 */
#include "stage/files/Files.h"
#include "stage/loop/Loop.h"

namespace stage::files {

void Job::read(std::string path) {
    begin([path = std::move(path)] { return files::read(path); });
}

void Job::read(std::string path, int64_t offset, int64_t size) {
    begin([path = std::move(path), offset, size] { return files::read(path, offset, size); });
}

void Job::write(std::string path, Bytes bytes) {
    begin([path = std::move(path), bytes = std::move(bytes)] {
        files::write(path, bytes);
        return Bytes();
    });
}

void Job::append(std::string path, Bytes bytes) {
    begin([path = std::move(path), bytes = std::move(bytes)] {
        files::append(path, bytes);
        return Bytes();
    });
}

void Job::close() { ticket_ = nullptr; }

// Old bytes are dropped at the start, so after a write or a failure bytes() is empty.
void Job::begin(std::function<Bytes()> work) {
    // Two pieces of work at once could reach the disk in either order.
    if (busy()) throw Error("a file job was given more work before it was done");
    struct Outcome {
        Bytes bytes;
        std::string error;
        int code = 0;
    };
    bytes_.clear();
    // Shared by both closures. The worker fills only this and never touches the Job's own fields.
    auto outcome = std::make_shared<Outcome>();
    ticket_ = Loop::inst().work(
        [work = std::move(work), outcome] {
            try {
                outcome->bytes = work();
            } catch (const Error& error) {
                outcome->error = error.what();
                outcome->code = error.code();
            } catch (const std::exception& error) {
                outcome->error = error.what();
            }
        },
        [self = Ref<Job>(this), outcome] {
            // Ticket and bytes are settled before the event, so that a listener can read the
            // result and begin the next piece of work right away; with the ticket still set, begin
            // would throw.
            self->ticket_ = nullptr;
            self->bytes_ = std::move(outcome->bytes);
            if (outcome->error.empty())
                self->dispatch(Event::COMPLETE);
            else
                self->dispatch(make<ErrorEvent>(outcome->error, outcome->code));
        });
}

}  // namespace stage::files
