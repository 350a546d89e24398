/*
 * Checks when writes take effect and how failures travel between observables. Swap on a
 * MutableObservable only queues an update; ApplyUpdateBatch applies the queue, notifies observers
 * and then completes the callbacks and promises. An Observable applies its writes at once. The
 * queue is static, so Dispose, which xUnit calls after each test, resets it.
 */
namespace Core.Tests;

public sealed class BatchTests : IDisposable
{
    private readonly List<string> _events = [];

    public void Dispose() => MutableObservable.Reset();

    [Fact]
    public void AppliesAllUpdatesBeforeNotifying()
    {
        MutableObservable<int> a = new(1), b = new(1);
        var queued = 0;
        MutableObservable.OnUpdateQueued += () => queued++;
        // Reading b inside a's handler shows that both updates were applied before anyone was
        // notified: a is (1 + 1) * 2 = 4 and b is already 9.
        a.OnValueChanged += v => _events.Add($"a{v} b{b.Value}");
        a.Swap(v => v + 1);
        a.Swap(v => v * 2, () => _events.Add("done"));
        b.Swap(_ => 9);
        // Nothing has been applied yet, and three swaps on two observables raised OnUpdateQueued
        // just once.
        Assert.Equal((1, 1), (a.Value, queued));
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal(["a4 b9", "done"], _events);
    }

    [Fact]
    public void WritesOfHandlersAreAppliedInTheSameCall()
    {
        MutableObservable<int> a = new(), b = new();
        // This write is queued while the batch is running. It is applied in the same call, but
        // only after a's own completion callback.
        a.OnValueChanged += v => b.Swap(_ => v, () => _events.Add("b done"));
        b.OnValueChanged += v => _events.Add($"b{v}");
        a.Swap(_ => 5, () => _events.Add("a done"));
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal(["a done", "b5", "b done"], _events);
    }

    [Fact]
    public void AFailingUpdateDoesNotAffectOthersAndIsThrownLast()
    {
        MutableObservable<int> a = new(), b = new();
        a.OnValueChanged += _ => throw new FormatException("handler");
        a.OnValueChanged += v => _events.Add($"a{v}");
        b.OnValueChanged += v => _events.Add($"b{v}");
        a.Swap(_ => 1);
        // This update throws, so a keeps the 1 from the swap before it and only this promise is
        // rejected.
        var failed = a.SwapAndCommit(_ => throw new InvalidOperationException("update"));
        var committed = b.SwapAndCommit(_ => 2);
        // Two things fail here, a handler and an update; the exception that comes out is the
        // update's.
        Assert.Throws<InvalidOperationException>(MutableObservable.ApplyUpdateBatch);
        Assert.Equal((1, 2), (a.Value, b.Value));
        Assert.Equal(["a1", "b2"], _events);
        Assert.IsType<InvalidOperationException>(failed.Error);
        Assert.True(committed.IsResolved);
    }

    [Fact]
    public void AFailingObserverDoesNotAffectOthers()
    {
        Observable<int> value = new();
        var pair = value.Zip(value).Cursor(p => p.Item1);
        // A Cold subscription does not call the handler with the current value, so the exception
        // comes only from the write below.
        pair.Subscribe(_ => throw new FormatException(), ObservableSubscription.Cold);
        value.Subscribe(v => _events.Add($"{v}"), ObservableSubscription.Cold);
        Assert.Throws<FormatException>(() => value.Value = 1);
        Assert.Equal(["1"], _events);
    }

    [Fact]
    public void AFailedCommitRejectsItsPromise()
    {
        Observable<int> plain = new(1);
        Assert.True(plain.SwapAndCommit(v => v + 1).IsResolved);
        Assert.IsType<FormatException>(plain.SwapAndCommit(_ => throw new FormatException()).Error);

        MutableObservable<IEnumerable<int>> sequence = new([1, 2]);
        // No element is above 9, so the write has no target: applying it throws and its promise is
        // rejected.
        var absent = sequence.CursorByPredicate(v => v > 9).SwapAndCommit(v => v);
        Assert.ThrowsAny<Exception>(MutableObservable.ApplyUpdateBatch);
        Assert.True(absent.IsRejected);
    }

    [Fact]
    public void ACommitInsideAnUpdateIsAppliedAfterIt()
    {
        MutableObservable<int> a = new(), b = new();
        Promise? committed = null;
        // The handler can read committed because a's update assigns it before b's write is
        // applied. It sees a pending promise, as promises resolve after observers are notified.
        b.Subscribe(v => _events.Add($"b{v} {committed!.IsPending}"), ObservableSubscription.Cold);
        a.Swap(v =>
        {
            committed = b.SwapAndCommit(_ => 2);
            return v;
        });
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal(["b2 True"], _events);
        Assert.True(committed!.IsResolved);
    }

    [Fact]
    public void AReplayingObservableDeliversAllValues()
    {
        ReplayingObservable<int> messages = new(allowDuplicates: true);
        messages.Value = 1;
        messages.Value = 1;
        messages.Subscribe(v => _events.Add($"first {v}"), ObservableSubscription.Cold);
        messages.Value = 2;
        // Even a Cold subscriber gets the history 1, 1. Without Cold the current value follows the
        // history, so 2 arrives twice here.
        messages.Subscribe(v => _events.Add($"second {v}"));
        Assert.Equal(["first 1", "first 1", "first 2", "second 1", "second 1", "second 2", "second 2"], _events);
        // Earlier values are searched from the oldest, which gives 1 and not the latest value, 2.
        Assert.Equal(1, messages.WaitFor(v => v > 0).Value);
    }

    [Fact]
    public void WaitsForTheFirstMatchingValue()
    {
        Observable<int> value = new(1);
        Assert.Equal(1, value.WaitFor(v => v == 1).Value);
        // The second function may turn a value into an error that rejects the wait; null means
        // keep waiting.
        var later = value.WaitFor(v => v > 2, v => v < 0 ? new FormatException() : null);
        var failing = value.WaitFor(v => v > 9, v => v < 0 ? new FormatException() : null);
        using CancellationTokenSource cancelled = new();
        cancelled.Cancel();
        Assert.True(value.WaitForAsync(v => v > 2, cancelled.Token).IsCanceled);
        // 3 resolves the first wait but not the one for values above 9. The -1 then rejects that
        // one and leaves the first at 3.
        value.Value = 3;
        value.Value = -1;
        Assert.Equal(3, later.Value);
        Assert.IsType<FormatException>(failing.Error);
        // Waits must remove their handlers however they end: resolved, rejected or cancelled.
        Assert.Null(value.OnValueChanged);
    }
}
