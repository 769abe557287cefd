/*
 * Runs the registered figures and prints how each stands against its goals. Every FIGURE calls
 * add() while the program's statics are initialised, so the list is full before main() begins.
 * main() picks figures by the arguments, run() prepares, warms and times each one, and secondsOf()
 * takes the stopwatch's time unless the work called took(). The exit code is 0 only if at least
 * one figure ran and none missed.
 */
#include "benchmarks/bench.h"
#include "engine/core/log.h"

namespace {
// Made on first use, because add() is called from statics of other sources, whose order is not
// fixed.
std::vector<bench::Figure>& figures() {
  static auto* all = new std::vector<bench::Figure>;
  return *all;
}
std::optional<f64> told;
// Each took() replaces the one before, and its value is divided by repeat as well, so a work that
// uses it should run once a round.
f64 secondsOf(const bench::Work& work, int repeat) {
  told.reset();
  auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < repeat; ++i) work();
  return told.value_or(std::chrono::duration<f64>(std::chrono::steady_clock::now() - start).count()) / repeat;
}
// Takes a copy because nth_element reorders it. v must not be empty. Half of 9 values gives index
// 4, the middle one; 0.99 of 200 gives index 198.
f64 share(std::vector<f64> v, f64 part) {  // what that part of the values does not exceed
  auto at = v.begin() + std::min(i64(f64(v.size()) * part), i64(v.size()) - 1);
  std::nth_element(v.begin(), at, v.end());
  return *at;
}
f64 median(const std::vector<f64>& v) { return share(v, 0.5); }

bool run(const bench::Figure& f) {  // false when its goal is missed
  f64 unit = f.unit == sv("ns") ? 1e9 : f.unit == sv("us") ? 1e6 : 1e3;
  std::printf("%-6s %-62s ", f.group, f.name);
  std::fflush(stdout);
  try {
    bench::Work ours = f.ours(), peer = f.peer ? f.peer() : nullptr;
    std::vector<f64> a, b;
    // The first run is not timed. For a work that builds its own world this means one more world.
    ours();  // warm
    if (peer) peer();
    // A limit for the slowest runs needs enough of them: 200 rounds are taken then, whatever
    // rounds says.
    for (int round = 0; round < (f.slowest > 0 ? 200 : f.rounds); ++round) {
      a.push_back(secondsOf(ours, f.repeat));
      if (peer) b.push_back(secondsOf(peer, f.repeat));
    }
    // Whoever else uses the machine slows down single rounds of one or the other: the shortest tenth is compared.
    f64 measured = median(a) * unit, ratio = peer ? share(a, 0.1) / share(b, 0.1) : 0;
    bool met = measured <= f.goal && (f.peerGoal == 0 || (peer && ratio <= f.peerGoal));
    std::printf("%10.3f %s  goal %8.3f", measured, f.unit, f.goal);
    if (peer) std::printf("  %.2f of the peer", ratio);
    if (f.slowest > 0) {
      f64 slow = share(a, 0.99) * unit;
      std::printf("  99 of 100: %.3f  goal %.0f", slow, f.slowest);
      met = met && slow <= f.slowest;
    }
    std::printf("%s\n", met ? "" : "  MISSED");
    return met;
  } catch (const std::exception& e) {
    // What missed() throws ends here, from the preparation or the work alike, and the next figure
    // still runs.
    std::printf("not measured: %s  MISSED\n", e.what());
    return false;
  }
}
}  // namespace

// The result is there only so that a static can be initialised with the call.
int bench::add(Figure f) {
  figures().push_back(f);
  return 0;
}
void bench::took(f64 seconds) { told = seconds; }
// Counts only while this thread runs, so waiting and other threads are left out.
f64 bench::cpu() {
  timespec t;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return f64(t.tv_sec) + f64(t.tv_nsec) * 1e-9;
}
void bench::missed(std::string why) { throw std::runtime_error(why); }

int main(int argc, char** argv) {
  setLogLevel(Log::Error);
  bool met = true;
  int count = 0;
  // The first argument must be the whole group, the second any part of the name. run(f) stands
  // before && so that figures after a miss are still measured.
  for (auto& f : figures())
    if ((argc < 2 || sv(argv[1]) == f.group) && (argc < 3 || sv(f.name).find(argv[2]) != sv::npos)) met = run(f) && met, ++count;
  if (!count) std::printf("no figures of that group\n");
  return met && count ? 0 : 1;
}
