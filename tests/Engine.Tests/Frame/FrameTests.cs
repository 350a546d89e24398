/*
 * Checks what happens within a frame and in which order: events of the host, steps of behaviours,
 * routines, delayed calls, posted actions and awaits. Workers and routines write words to a list,
 * which is compared with the expected order after Host.Step. Other tests cover failures in single
 * steps, pausing, and that an idle frame allocates no memory. A frame of the test host lasts 1/60
 * s.
 */
namespace Engine.Tests;

public sealed class FrameTests : StageTest
{
    /// <summary>
    /// Shared by the test and its routines. Workers get this list only where their own steps
    /// matter, and otherwise an empty one that nobody reads.
    /// </summary>
    private readonly List<string> _events = [];

    [Fact]
    public void RunsTheStepsOfAFrameInOrder()
    {
        Worker worker = new(_events);
        Show(new SceneObject("worker") { worker });
        // Removes what the worker has already written while it was shown.
        _events.Clear();
        worker.StartRoutine(Steps());
        // The delay is shorter than a frame, so the call is due in the first one.
        Host.Stage.Delays.Call(0.01f, () => _events.Add("delayed"));
        Host.Stage.Events.Post(_ => _events.Add("host"));
        MainThread.Post(() =>
        {
            _events.Add("posted");
            // Posted while posts are being run, so it waits for the next frame. Otherwise an
            // action that posts itself again would never let the frame end.
            MainThread.Post(() => _events.Add("posted again"));
            worker.Object.Add(new SceneObject("fresh") { new LateJoiner(_events) });
        });
        Host.Step();
        // The object added by the post starts in the same frame and takes part in its late step,
        // but has missed the update.
        Assert.Equal(
        [
            "host", "fixed", "update", "routine", "delayed", "posted", "fresh start", "late", "fresh late",
            "end of frame",
        ], _events);
        Host.Step();
        Assert.Contains("posted again", _events);

        IEnumerator<Wait> Steps()
        {
            yield return Wait.NextFrame;
            _events.Add("routine");
            yield return Wait.EndOfFrame;
            _events.Add("end of frame");
        }
    }

    [Fact]
    public void RoutinesWaitAndEndWithTheirObject()
    {
        Worker worker = new([]);
        Show(new SceneObject("worker") { worker });
        Promise promise = new();
        var open = false;
        var outer = worker.StartRoutine(Outer());
        // A routine runs up to its first wait as soon as it is started, without a frame.
        Assert.Equal(["begun"], _events);
        // Disabling the behaviour does not stop its routines. Deactivating its object further
        // below does.
        worker.Enabled = false;
        // Six frames make 0.1 s, and the seventh leaves room for rounding.
        Host.Step(7);
        Assert.Equal(["begun", "0.1 s"], _events);
        open = true;
        Host.Step();
        // A rejected promise also ends the wait, and its exception is not thrown into the routine.
        promise.Reject(new FormatException());
        Host.Step();
        // The inner routine ends at the end of this frame, and the outer one continues at once.
        Assert.Equal(["begun", "0.1 s", "open", "settled", "inner", "outer"], _events);
        Assert.True(outer.IsRunning);
        // Stopping disposes of the routine, so its finally block runs at once, although the wait
        // of 100 s is not over.
        worker.Object.Active = false;
        Assert.Equal("let go", _events[^1]);
        worker.Object.Active = true;
        Host.Step();
        // Activating the object again does not revive the routine: the seven events are the six
        // before and "let go".
        Assert.Equal((7, false), (_events.Count, outer.IsRunning));

        IEnumerator<Wait> Outer()
        {
            _events.Add("begun");
            yield return Wait.Seconds(0.1f);
            _events.Add("0.1 s");
            yield return Wait.Until(() => open);
            _events.Add("open");
            yield return Wait.For(promise);
            _events.Add("settled");
            yield return Wait.For(worker.StartRoutine(Inner()));
            _events.Add("outer");
            try
            {
                yield return Wait.Seconds(100);
            }
            finally
            {
                _events.Add("let go");
            }
        }

        IEnumerator<Wait> Inner()
        {
            yield return Wait.EndOfFrame;
            _events.Add("inner");
        }
    }

    [Fact]
    public void AFailingStepDoesNotAffectOthers()
    {
        Worker worker = new([]);
        Show(new SceneObject("worker") { worker });
        var broken = worker.StartRoutine(Broken());
        var doubting = worker.StartRoutine(Doubting());
        Host.Stage.Delays.Call(0, () => throw new FormatException("delayed"));
        Host.Stage.Events.Post(_ => throw new FormatException("host"));
        MainThread.Post(() => throw new FormatException("posted"));
        Detached();
        // An exception of an async void method is posted to its synchronization context, so it can
        // arrive one frame later than the method continued.
        Host.Step(2);
        Assert.False(broken.IsRunning || doubting.IsRunning);
        Assert.Equal(
            ["host", "routine", "condition", "delayed", "posted", "detached"],
            TakeExceptions().Select(e => e.Text.Trim().Split(' ')[^1]));

        static IEnumerator<Wait> Broken()
        {
            yield return Wait.NextFrame;
            throw new FormatException("routine");
        }

        static IEnumerator<Wait> Doubting()
        {
            yield return Wait.Until(() => throw new FormatException("condition"));
        }

        static async void Detached()
        {
            await Task.Yield();
            throw new FormatException("detached");
        }
    }

    [Fact]
    public void AwaitsResumeOnTheMainThread()
    {
        Promise settled = new();
        TaskCompletionSource<int> between = new();
        Wait(settled);
        settled.Resolve();
        between.SetResult(1);
        // No frame has run since the promise and the task were settled, so both awaits continued
        // immediately.
        Assert.Equal(["promise", "task 1"], _events);
        // The delay uses the time of the host, so it passes with frames and not with real time. It
        // is still open after 59 frames and over after 61.
        Wait(Task.Delay(TimeSpan.FromSeconds(1), Host.Time));
        Host.Step(59);
        Assert.Equal(2, _events.Count);
        Host.Step(2);
        Assert.Equal("delay", _events[^1]);

        // Hides the type Wait within this test. It awaits either a promise and then the task, or
        // the given task alone.
        async void Wait(object what)
        {
            if (what is Promise promise)
            {
                await promise;
                _events.Add("promise");
                _events.Add($"task {await between.Task}");
            }
            else
            {
                await (Task)what;
                _events.Add("delay");
            }
        }
    }

    [Fact]
    public void PausingStopsFramesAndScaledTime()
    {
        Worker worker = new(_events);
        Show(new SceneObject("worker") { worker, new Canvas() });
        _events.Clear();
        Host.Pause();
        // Pausing tells the behaviours and then runs one last frame.
        Assert.Equal(["paused True", "fixed", "update", "late"], _events);
        _events.Clear();
        var (scaled, unscaled) = (Host.Stage.Clock.Time, Host.Stage.Clock.UnscaledTime);
        MainThread.Post(() => _events.Add("posted"));
        Host.Step(600);
        // While paused, no frame runs, and the posted action waits until the stage resumes.
        Assert.Empty(_events);
        Host.Resume();
        Assert.Equal(["paused False", "fixed", "update", "posted", "late"], _events);
        // The 600 steps make 10 s, which count for the unscaled time alone.
        Assert.Equal(scaled, Host.Stage.Clock.Time);
        Assert.Equal(unscaled + 10, Host.Stage.Clock.UnscaledTime, 0.1);
        Host.Quit();
        _events.Clear();
        Host.Pause();
        // After the stage has quit, behaviours no longer hear of a pause.
        Assert.DoesNotContain("paused True", _events);
    }

    [Fact]
    public void AnIdleFrameAllocatesNothing()
    {
        Idle idle = new();
        TextLabel label = new() { Text = "Still" };
        Show(new SceneObject("idle") { At(10, 10, 100, 100), new RoundedImage(), label, idle });
        // The preference, the waiting routine and the distant call give the frames something to
        // check without anything being due: the test lasts about 10 s, and the waits 1000 s.
        Host.Stage.Preferences.Set("opened", 1);
        idle.StartRoutine(WaitLong());
        Host.Stage.Delays.Call(1000, () => { });
        // Lets first-time work such as layout and compilation happen before measuring.
        Host.Step(100);
        // The runtime may allocate a little while it recompiles a method. Frames would allocate every time.
        Assert.Equal(0, Enumerable.Range(0, 5).Min(_ => AllocatedIn(100)));

        long AllocatedIn(int frames)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            // Runs frames directly on the stage, so that allocations of the test host's Step are
            // not counted.
            for (var i = 0; i < frames; i++)
                Host.Stage.RunFrame();
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        static IEnumerator<Wait> WaitLong()
        {
            yield return Wait.Seconds(1000);
        }
    }

    private sealed class Idle : Behaviour;

    /// <summary>
    /// Writes a word for each step it is called for. "fixed" stands for EarlyStep.
    /// </summary>
    private sealed class Worker(List<string> events) : Behaviour
    {
        protected internal override void EarlyStep() => events.Add("fixed");
        protected internal override void UpdateStep() => events.Add("update");
        protected internal override void LateStep() => events.Add("late");
        protected internal override void PauseStep(bool paused) => events.Add($"paused {paused}");
    }

    private sealed class LateJoiner(List<string> heard) : Behaviour
    {
        protected internal override void StartStep() => heard.Add("fresh start");
        protected internal override void LateStep() => heard.Add("fresh late");
    }
}
