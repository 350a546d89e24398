/*
 * Checks how work is put off and brought back to the main thread: by frame, by time budget, by
 * clock, by worker thread and by queue. Time passes for the stage only when a test calls Host.Step
 * or one of the host's waiting methods, so each test schedules first, steps, and then compares.
 * The constructor puts the two engine schedulers into the persistent scene, and many tests write
 * to one shared list of events whose order is the result.
 */
using Orvo.Concurrency;
using Orvo.Core.Extensions.Promise;

namespace Orvo.Tests.Util;

public sealed class SchedulingTests : StageTest
{
    private readonly List<string> _events = [];

    public SchedulingTests()
    {
        Host.Stage.Scenes.Persistent.Add(new SceneObject("Schedulers")
        {
            new SceneObject("First") { new EngineFirst() }, new SceneObject("Last") { new EngineLast() },
        });
    }

    [Fact]
    public void RunsActionsAtTheirPointOfTheFrame()
    {
        EngineLast.ExecuteInUpdate(() =>
        {
            _events.Add("last");
            // Added while the queue is being worked off, so it has to wait for the second
            // Host.Step.
            EngineLast.ExecuteInUpdate(() => _events.Add("next frame"));
        });
        // Neither an action that throws nor a null may keep the next one from running.
        EngineFirst.ExecuteInUpdate(() => throw new FormatException());
        EngineFirst.ExecuteInUpdate(null);
        EngineFirst.ExecuteInUpdate(() => _events.Add("first"));
        EngineFirst.ExecuteInLateUpdate(() => _events.Add("late"));
        Host.Step();
        Assert.Equal(["first", "last", "late"], _events);
        Host.Step();
        Assert.Equal("next frame", _events[^1]);
    }

    [Fact]
    public void SpreadsActionsOverFramesByTheirTimeBudget()
    {
        List<Action?> queue = [() => Thread.Sleep(30), () => _events.Add("a"), () => _events.Add("b")];
        // The first action sleeps for 30 ms and uses up the budget, so it leaves the queue and the
        // other two stay for a later call.
        EngineSchedule<EngineLast>.ProcessActionQueue(queue, true, 0.01f);
        Assert.Equal((0, 2), (_events.Count, queue.Count));
        // With enough time for a busy machine.
        EngineSchedule<EngineLast>.ProcessActionQueue(queue, true, 1000);
        Assert.Equal(["a", "b"], _events);
    }

    [Fact]
    public void TasksSettleTheirPromisesInTheNextFrame()
    {
        // Both tasks are finished already, yet their promises stay pending until a frame has
        // passed.
        var done = Task.FromResult(5).PromiseOnMainThread();
        var failed = Task.FromException(new FormatException()).PromiseOnMainThread();
        Assert.True(done.IsPending);
        Host.Step();
        Assert.Equal(5, done.Value);
        Assert.IsType<FormatException>(failed.Error);
    }

    [Fact]
    public void LogsEachExceptionOfAHandlerThatIsNotRead()
    {
        Fail("unused");
        Fail("caught").Then(static () => { }).Catch(static _ => { });
        // Nothing is logged for this one: its error was handed in as a rejection and not thrown by
        // a handler.
        Promise.Rejected(new FormatException("rejected")).Then(static () => { });
        Host.Wait(Task.Run(static () => Fail("on another thread")));
        Promise? late = null;
        EngineFirst.ExecuteInUpdate(() => late = Fail("read in the same frame"));
        // Reading Error later in the same frame counts as handling it, which keeps this exception
        // out of the log.
        EngineLast.ExecuteInLateUpdate(() => Assert.NotNull(late?.Error));
        Host.Step(3);
        Assert.Equal(
            ["unused", "on another thread"],
            Host.Log.Where(static l => l.Level == LogLevel.Error)
                .Select(static l => l.Text.Split([": ", Environment.NewLine], 0)[1]));

        static Promise Fail(string message) =>
            Promise.Resolved().Then(new Action(() => throw new FormatException(message)));
    }

    [Fact]
    public void EachRetryWaitsLonger()
    {
        List<double> attempts = [];
        var result = Extensions.PromiseRetryer(
            () =>
            {
                attempts.Add(Math.Round(Host.Stage.Clock.UnscaledTime));
                return attempts.Count < 7 ? Promise<int>.Rejected(new FormatException()) : Promise<int>.Resolved(7);
            },
            _ => _events.Add("failed"));
        Host.Step(60 * 50);
        // The waits are 1, 2, 4, 8, 16 and again 16 seconds, so they double up to a limit of 16.
        // The 3000 frames stand for 50 seconds, just enough for the attempt at 47.
        Assert.Equal([0, 1, 3, 7, 15, 31, 47], attempts);
        Assert.Equal((7, 6), (result.Value, _events.Count));
    }

    [Fact]
    public void ATimeoutResolvesThePromise()
    {
        Promise never = new();
        var late = never.Timeout(3);
        // At 60 frames a second 170 frames are 2.8 seconds, and the 15 that follow pass the limit
        // of 3.
        Host.Step(170);
        Assert.True(late.IsPending);
        Host.Step(15);
        Assert.True(late.IsResolved);
    }

    [Fact]
    public void DelaysFollowScaledTime()
    {
        var x = CoroutineHost.DelayPromise(0.5f, "x");
        Host.Stage.Clock.Scale = 0;
        // A second of frames at scale 0 adds nothing to the delay; the 32 frames after it cover
        // the half second.
        Host.Step(60);
        Assert.True(x.IsPending);
        Host.Stage.Clock.Scale = 1;
        Host.Step(32);
        Assert.Equal("x", x.Value);
    }

    [Fact]
    public void AWorkerReturnsResultsOnTheMainThread()
    {
        WorkerThread worker = new("Search");
        var thread = 0;
        var answer = worker.ScheduleAndReturnToMainThread(() => thread = Environment.CurrentManagedThreadId);
        var failure = worker.ScheduleAndReturnToMainThread<int>(() => throw new FormatException());
        // Work handed over before Stop is still done, while work that comes later is rejected at
        // once.
        worker.Stop();
        Assert.IsType<InvalidOperationException>(worker.ScheduleAndReturnToMainThread(() => 1).Error);
        Host.StepUntil(() => !failure.IsPending);
        Assert.NotEqual(Environment.CurrentManagedThreadId, answer.Value);
        Assert.IsType<FormatException>(failure.Error);
    }

    [Fact]
    public void QueuedOperationsRunOneAfterTheOther()
    {
        SingleQueueAsync queue = new();
        TaskCompletionSource first = new();
        var failed = queue.Enqueue(() => first.Task);
        var second = queue.Enqueue(() =>
        {
            _events.Add("second");
            return Task.CompletedTask;
        });
        Assert.Empty(_events);
        // The failure of the first operation reaches its own task and still lets the second one
        // start.
        first.SetException(new FormatException());
        Host.Step(2);
        Assert.Equal(["second"], _events);
        Assert.True(failed.IsFaulted && second.IsCompletedSuccessfully);
    }
}
