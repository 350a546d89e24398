/*
 * Checks cursors, which are observables showing a part of another observable's value and, given a
 * setter, writing that part back. A write to _number passes through _inner to _root, which gets a
 * new record, and observers of changed parts are then notified. Writes under a MutableObservable
 * wait for ApplyUpdateBatch, so tests call it before reading results; an Observable applies them
 * at once. The batch is static, so Dispose resets it after each test.
 */
namespace Core.Tests;

using Orvo.Core;
using Orvo.Core.Immutable;

public sealed class CursorTests : IDisposable
{
    private sealed record Inner(int Number, string Text);

    private sealed record Outer(Inner Inner, int Other, IAssocable<string, int>? Map = null);

    private readonly MutableObservable<Outer> _root = new(new(new(1, "a"), 0));
    private readonly IMutableObservable<Inner> _inner;
    private readonly IMutableObservable<int> _number;

    public CursorTests()
    {
        // The setter returns a copy and leaves the old record intact, so a root value read earlier
        // keeps its contents.
        _inner = _root.CursorGetSet(o => o.Inner, (o, i) => o with { Inner = i });
        _number = _inner.CursorGetSet(i => i.Number, (i, n) => i with { Number = n });
    }

    public void Dispose() => MutableObservable.Reset();

    [Fact]
    public void AWriteUpdatesTheRootAndNotifiesAffectedObservers()
    {
        List<string> values = [];
        _number.Subscribe(n => values.Add($"{n}"), ObservableSubscription.Cold);
        // Text is a sibling of the number being written. It stays the same, so this observer must
        // not be called.
        _inner.Cursor(i => i.Text).Subscribe(t => values.Add(t), ObservableSubscription.Cold);
        var before = _root.Value;
        _number.Swap(n => n + 1);
        _number.Swap(n => n * 10);
        // Still the old value, as both swaps are only queued. They then build on each other, (1 +
        // 1) * 10 = 20, and cause one notification.
        Assert.Equal(1, _number.Value);
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal((20, 1), (_number.Value, before.Inner.Number));
        Assert.Equal(["20"], values);

        var same = _root.Value;
        // Writing an equal value must keep the very same root object. Assert.Same is needed
        // because a copied record would also count as equal.
        _number.Swap(_ => 20);
        MutableObservable.ApplyUpdateBatch();
        Assert.Same(same, _root.Value);
    }

    [Fact]
    public void AProjectionIsCachedAndSubscribesOnDemand()
    {
        var computed = 0;
        var text = _root.Cursor(o =>
        {
            computed++;
            return o.Other < 0 ? throw new FormatException() : $"{o.Other}";
        });
        // Value is read twice, but the projection may be computed only once.
        Assert.Equal("00", text.Value + text.Value);
        Assert.Equal(1, computed);
        // Reading alone must not attach a handler to the root; only a subscription does, and the
        // last unsubscription removes it.
        Assert.Null(_root.OnValueChanged);
        void Hear(string _) { }
        text.Subscribe(Hear);
        Assert.NotNull(_root.OnValueChanged);
        text.Unsubscribe(Hear);
        Assert.Null(_root.OnValueChanged);
        _root.Swap(o => o with { Other = -1 });
        MutableObservable.ApplyUpdateBatch();
        // The projection throws for -1, and the cursor goes on giving its last good value.
        Assert.Equal("0", text.Value);
    }

    [Fact]
    public void ACursorAddsChangesAndRemovesAMapEntry()
    {
        var map = _root.CursorGetSet(o => o.Map, (o, m) => o with { Map = m });
        var entry = map.Cursor("song");
        // The map itself is still null, which reads as a missing entry. Ref wraps the number so
        // that null can mean "no entry"; the first write also creates the map.
        Assert.Null(entry.Value);
        Write(new Ref<int>(5));
        Assert.Equal(5, _root.Value.Map!["song"]);
        var same = _root.Value;
        // A new Ref with the same content must count as no change, so the root object stays the
        // same.
        Write(new Ref<int>(5));
        Assert.Same(same, _root.Value);
        // Null removes the entry and leaves an empty map, not a null one.
        Write(null);
        Assert.Empty(_root.Value.Map!);

        void Write(Ref<int>? value)
        {
            entry.Reset(value);
            MutableObservable.ApplyUpdateBatch();
        }
    }

    [Fact]
    public void AZippedPairNotifiesOnceAndWritesBothValues()
    {
        MutableObservable<int> a = new(1), b = new(2);
        List<string> values = [];
        // The last two functions split a written text into the values for a and b: "3+4" gives 3
        // and 4.
        var sum = a.ZipWith(
            b, (x, y) => $"{x}+{y}", text => int.Parse(text.Split('+')[0]), text => int.Parse(text.Split('+')[1]));
        sum.Subscribe(values.Add);
        var completed = 0;
        sum.Swap(_ => "3+4", () => completed++);
        MutableObservable.ApplyUpdateBatch();
        // Although both sources change, there is one notification and no mixed state such as
        // "3+2"; the callback also runs once.
        Assert.Equal(["1+2", "3+4"], values);
        Assert.Equal((3, 4, 1), (a.Value, b.Value, completed));
    }

    [Fact]
    public void AValueCanBeZippedWithItself()
    {
        Observable<int> number = new(1);
        List<(int, int)> values = [];
        number.Zip(number).Subscribe(values.Add, ObservableSubscription.Cold);
        number.Value = 2;
        // Only the last pair is checked: both halves must end up at 2.
        Assert.Equal((2, 2), values[^1]);
    }

    [Fact]
    public void OnlyNewListenersReceiveEarlierValues()
    {
        ReplayingObservable<int> numbers = new(allowDuplicates: false) { Value = 1 };
        List<int> first = [], second = [];
        Action<int> hearFirst = first.Add;
        numbers.OnValueChanged += hearFirst;
        numbers.Value = 2;
        // Adding a handler replays 1 and 2 to it alone; the first handler must not hear them
        // again.
        numbers.OnValueChanged += second.Add;
        numbers.OnValueChanged -= hearFirst;
        numbers.Value = 3;
        Assert.Equal([1, 2], first);
        Assert.Equal([1, 2, 3], second);
    }

    private struct Counters
    {
        public int Launches;
    }

    [Fact]
    public void WritesAMemberOfAStruct()
    {
        Observable<Counters> outer = new();
        // The lambda returns a reference to the field, so one function serves for both reading and
        // writing.
        outer.Cursor((ref Counters c) => ref c.Launches).Swap(n => n + 1);
        Assert.Equal(1, outer.Value.Launches);
    }

    /// <summary>Performs random writes and subscriptions on a tree of cursors, and compares them with a model that
    /// computes everything from scratch.</summary>
    [Theory]
    [InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public void RandomOperationsMatchASimpleModel(int seed)
    {
        // A fixed seed makes a failing run repeatable.
        Random random = new(seed);
        MutableObservable<int[]> root = new(new int[4]);
        var leaves = Enumerable.Range(0, 4)
            .Select(i => root.CursorGetSet(v => v[i], (v, n) => [.. v[..i], n, .. v[(i + 1)..]])).ToArray();
        // Entries must match the naive functions below by index. The quotient and remainder often
        // stay equal while the root changes, for example sums 4 and 5 both give 1, which tests
        // that unchanged results are not announced.
        IObservable<int>[] watched =
        [
            .. leaves, leaves[0].ZipWith((IObservable<int>)leaves[1], (x, y) => x + y), root.Cursor(v => v.Sum() / 4),
            root.Cursor(v => v.Max()).Cursor(m => m % 3),
        ];
        Func<int[], int>[] naive =
        [
            v => v[0], v => v[1], v => v[2], v => v[3], v => v[0] + v[1], v => v.Sum() / 4, v => v.Max() % 3,
        ];
        var model = new int[4];
        var received = new int?[watched.Length];
        // Each handler is created once and kept, so that the delegate subscribed is also the one
        // unsubscribed.
        var handlers = watched.Select((_, i) => (Action<int>)(v => received[i] = v)).ToArray();
        var subscribed = new bool[watched.Length];
        for (var step = 0; step < 3000; step++)
        {
            if (random.Next(4) == 0)
            {
                var index = random.Next(watched.Length);
                if (subscribed[index])
                    watched[index].Unsubscribe(handlers[index]);
                else
                    watched[index].Subscribe(handlers[index], ObservableSubscription.Cold);
                subscribed[index] = !subscribed[index];
            }

            var before = model;
            for (var writes = random.Next(4); writes > 0; writes--)
            {
                var (leaf, add) = (random.Next(4), random.Next(5) - 2);
                leaves[leaf].Swap(n => n + add);
                // Copied before the change because before still refers to the old array.
                model = [.. model];
                model[leaf] += add;
            }

            // After clearing, null means that no notification arrived in this step.
            Array.Clear(received);
            MutableObservable.ApplyUpdateBatch();
            for (var i = 0; i < watched.Length; i++)
            {
                Assert.Equal(naive[i](model), watched[i].Value);
                // A notification is due only if the handler is subscribed and the result differs
                // after the whole batch. Writes of +1 and -1 to one leaf cancel out and must stay
                // silent.
                Assert.Equal(
                    subscribed[i] && naive[i](before) != naive[i](model) ? naive[i](model) : null, received[i]);
            }
        }
    }
}
