/*
 * Checks how promises settle, chain, combine and resume an await. The tests mostly settle a
 * promise by hand and look at the outcome on the next line, so they rely on handlers running
 * inside the settling call. An await resumed from another thread is different: QueueContext holds
 * its continuation until Run is called, which lets the test look at the state in between.
 */
namespace Core.Tests;

public sealed class PromiseTests
{
    [Fact]
    public void HandlersRunInOrderDuringTheSettlingCall()
    {
        var promise = new Promise<int>();
        List<string> calls = [];
        promise.Then(v => calls.Add($"first {v}"));
        promise.Then(v => v + 1).Then(v => calls.Add($"second {v}"));

        promise.Resolve(1);
        // The promise is already settled, so this handler runs at once, inside Then.
        promise.Then(v => calls.Add($"late {v}"));

        Assert.Equal(["first 1", "second 2", "late 1"], calls);
    }

    [Fact]
    public void SettlingTwiceThrows()
    {
        var promise = Promise.Resolved();
        Assert.Throws<PromiseStateException>(promise.Resolve);
        Assert.False(promise.TryReject(new Exception()));
        Assert.True(promise.IsResolved);
    }

    [Fact]
    public void AFailingHandlerRejectsOnlyTheDerivedPromise()
    {
        var promise = new Promise();
        // The exception rejects only the promise returned here; the handler added next to the same
        // source must still run.
        var derived = promise.Then(() => throw new FormatException("broken"));
        var after = false;
        promise.Then(() => after = true);

        promise.Resolve();

        Assert.IsType<FormatException>(derived.Error);
        Assert.True(after);
        // The derived promise is rejected, so this Then skips its function and passes the error
        // on; Catch turns it into the value "broken".
        Assert.Equal("broken", derived.Then(() => "").Catch(e => e.Message).Value);
    }

    [Fact]
    public void OtherHandlersRunDespiteAFailureOrCancellation()
    {
        var promise = new Promise();
        promise.WhenSettled(() => throw new FormatException());
        var cancelled = promise.Then(() => { });
        // Cancelled before its source settles, this promise must stay cancelled when the source
        // resolves.
        cancelled.Cancel();
        var after = promise.Then(() => { });
        promise.Resolve();
        Assert.True(cancelled.IsCancelled);
        Assert.True(after.IsResolved);
    }

    [Fact]
    public void ReadingAPendingPromiseThrows()
    {
        Assert.Throws<InvalidOperationException>(new Promise().GetAwaiter().GetResult);
        Assert.Throws<InvalidOperationException>(() => new Promise<int>().Value);
    }

    [Fact]
    public void AllKeepsTheOrderAndRejectsWithTheFirstError()
    {
        Promise<int>[] promises = [new(), new()];
        var all = Promise.All(promises);
        // Settled in reverse order on purpose: the results must follow the array, giving [1, 2]
        // and not [2, 1].
        promises[1].Resolve(2);
        Assert.True(all.IsPending);
        promises[0].Resolve(1);
        Assert.Equal([1, 2], all.Value);

        Assert.Empty(Promise.All<int>().Value);
        // The second promise stays pending, so the rejection must not wait for it.
        Assert.IsType<OperationCanceledException>(
            Promise.All(Promise.Rejected(new OperationCanceledException()), new Promise()).Error);
    }

    [Fact]
    public void AnAwaitResumesOnItsOwnThread()
    {
        var context = new QueueContext();
        var before = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(context);
        try
        {
            var here = new Promise<int>();
            var there = new Promise<int>();
            List<int> results = [];
            // Read runs synchronously up to its first await, so it is already waiting, with the
            // context captured, when this returns.
            var ran = Read();

            here.Resolve(1);
            Assert.Equal([1], results);

            // Resolving on a thread without this context must only post the continuation. Join
            // makes sure that has happened, so the unchanged results prove that nothing ran on the
            // wrong thread.
            var thread = new Thread(() => there.Resolve(2));
            thread.Start();
            thread.Join();
            Assert.Equal([1], results);
            context.Run();
            Assert.Equal([1, 2], results);
            Assert.True(ran.IsCompletedSuccessfully);

            async Task Read()
            {
                results.Add(await here);
                results.Add(await there);
            }
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(before);
        }
    }

    [Fact]
    public void APauseIsLeftOutIfItWasEndedDuringTheAttemptBefore()
    {
        Backoff pauses = new(1);
        // Ending a wait before it starts is remembered for one call: the first Wait completes at
        // once, the second really waits.
        pauses.EndWait();
        Assert.True(pauses.Wait(TimeSpan.FromDays(1), TimeProvider.System).IsCompleted);
        Assert.False(pauses.Wait(TimeSpan.FromDays(1), TimeProvider.System).IsCompleted);
    }

    private sealed class QueueContext : SynchronizationContext
    {
        private readonly Queue<Action> _queue = new();

        public override void Post(SendOrPostCallback d, object? state) => _queue.Enqueue(() => d(state));

        public void Run()
        {
            // Runs until the queue is empty, so actions queued by other actions are included.
            while (_queue.TryDequeue(out var action))
                action();
        }
    }
}
