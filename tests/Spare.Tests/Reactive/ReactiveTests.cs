/*
 * Exercises the reactive layer: actions that rerun when observables they read change, computed
 * values, batched updates and expressions over observables. Most tests record what an action or
 * listener receives in a list, change inputs, and compare the whole list, so a surplus run fails
 * as much as a missing one. Reads through Reactive.Live register an input, whereas a plain Value
 * read does not. Assigning Value acts at once, while Reset waits for ApplyUpdateBatch, which a
 * test calls itself or leaves to a BatchEffectMutator during Host.Step.
 */
using Tamsil;
using Tamsil.Extensions.ObservableExpressions;
using Tamsil.PlayerPrefs;

namespace Spare.Tests;

public sealed class ReactiveTests : StageTest
{
    /// <summary>
    /// xUnit creates a new instance for each test, so each one starts with 1 and 10 and with no
    /// listeners left over.
    /// </summary>
    private readonly Observable<int> _a = new(1);
    private readonly Observable<int> _b = new(10);

    [Fact]
    public void ReRunsAnActionWhenItsInputsChange()
    {
        Observable<bool> wantsBoth = new(true);
        List<int> seen = [];
        // Inputs are collected afresh on each run. The first gives 1 + 10 = 11 and b = 20 gives
        // 21. Once wantsBoth is false the action no longer reads b, so b = 30 causes no run, and a
        // = 2 adds just 2.
        var tracking = Reactive.Track(() =>
            seen.Add(Reactive.Live(_a) + (Reactive.Live(wantsBoth) ? Reactive.Live(_b) : 0)));

        _b.Value = 20;
        wantsBoth.Value = false;
        _b.Value = 30;
        _a.Value = 2;
        tracking.Dispose();
        _a.Value = 3;

        Assert.Equal([11, 21, 1, 2], seen);
        // After Dispose no handler may remain on the inputs, or they would keep the action alive.
        Assert.Null(_a.OnValueChanged);
        Assert.Null(_b.OnValueChanged);
    }

    [Fact]
    public void ABatchCausesOneRun()
    {
        MutableObservable<int> a = new(1), b = new(2);
        List<int> seen = [];
        using var tracking = Reactive.Track(() => seen.Add(Reactive.Live(a) + Reactive.Live(b)));

        // Reset leaves the values pending, so the action sees both changes together: 10 + 20 = 30.
        // A run for each change would also have recorded 12.
        a.Reset(10);
        b.Reset(20);
        MutableObservable.ApplyUpdateBatch();

        Assert.Equal([3, 30], seen);
    }

    [Fact]
    public void RunsAgainAfterAFailure()
    {
        List<int> seen = [];
        using var tracking = Reactive.Track(() =>
        {
            // The input is read before the throw, so the failed run still depends on it and the
            // next change starts another run.
            var value = Reactive.Live(_a);
            if (value == 2)
                throw new InvalidOperationException("Two");
            seen.Add(value);
        });

        // The exception comes out of the assignment that caused the run, and 2 is not recorded.
        Assert.Throws<InvalidOperationException>(() => _a.Value = 2);
        _a.Value = 3;

        Assert.Equal([1, 3], seen);
    }

    [Fact]
    public void AnActionThatChangesItsInputsRunsUntilTheySettle()
    {
        // The first run already raises a from 1 to 5, the next multiple of five. Setting 6 then
        // leads on to 10, and b must end with the settled value rather than one from a step in
        // between.
        using var tracking = Reactive.Track(() =>
        {
            if (Reactive.Live(_a) % 5 != 0)
                _a.Value++;
            _b.Value = _a.Value;
        });

        _a.Value = 6;

        Assert.Equal((10, 10), (_a.Value, _b.Value));
    }

    [Fact]
    public void StopsAnActionThatNeverSettles()
    {
        // With a = 1 the first run changes nothing, so Track returns normally. Setting 2 makes
        // each run cause another, and the limit on reruns surfaces as an exception from that
        // assignment.
        using var tracking = Reactive.Track(() =>
        {
            if (Reactive.Live(_a) > 1)
                _a.Value++;
        });

        Assert.Throws<InvalidOperationException>(() => _a.Value = 2);
    }

    [Fact]
    public void AnActionCanStopItsTracking()
    {
        IDisposable? tracking = null;
        var runs = 0;
        // The first run takes place inside Track, before the variable is assigned, hence the
        // null-conditional call below.
        tracking = Reactive.Track(() =>
        {
            runs++;
            if (Reactive.Live(_a) == 2)
            {
                tracking?.Dispose();
                // This read follows Dispose within the same run, and it must not subscribe the
                // stopped action to b.
                Reactive.Live(_b);
            }
        });

        _a.Value = 2;
        _a.Value = 3;
        _b.Value = 3;

        Assert.Equal(2, runs);
        Assert.Null(_b.OnValueChanged);
    }

    [Fact]
    public void NestedActionsTrackTheirOwnInputs()
    {
        List<string> runs = [];
        List<IDisposable> inner = [];
        using var tracking = Reactive.Track(() =>
        {
            // The inner action runs at once, so "inner 10" precedes "outer 1". Its read of b must
            // not count as an input of the outer action, or b = 11 would rerun that too and create
            // a second inner tracking.
            inner.Add(Reactive.Track(() => runs.Add($"inner {Reactive.Live(_b)}")));
            runs.Add($"outer {Reactive.Live(_a)}");
        });

        _b.Value = 11;
        inner.ForEach(one => one.Dispose());

        Assert.Equal(["inner 10", "outer 1", "inner 11"], runs);
    }

    [Fact]
    public void AComputationRunsOnlyOnDemand()
    {
        var count = 0;
        var sum = Reactive.Computation(() =>
        {
            count++;
            return Reactive.Live(_a) + Reactive.Live(_b);
        });
        // Without a subscriber nothing is cached: two reads of Value run the function twice.
        Assert.Equal((11, 11, 2), (sum.Value, sum.Value, count));

        List<int> heard = [];
        // The listener hears 0, the default of int, before the first batch delivers the computed
        // 11. The change to 5 then gives 15 with the second batch.
        sum.Subscribe(heard.Add);
        MutableObservable.ApplyUpdateBatch();
        _a.Value = 5;
        MutableObservable.ApplyUpdateBatch();
        // Delegates made from the same method and target are equal, so this second heard.Add
        // removes the one subscribed above.
        sum.Unsubscribe(heard.Add);
        count = 0;
        _a.Value = 6;

        Assert.Equal([0, 11, 15], heard);
        Assert.Equal(0, count);
        Assert.Equal(16, sum.Value);
    }

    [Fact]
    public void ComputationsCanBeNested()
    {
        var sum = Reactive.Computation(() => Reactive.Live(_a) + Reactive.Live(_b));
        List<int> seen = [];
        // A direct subscriber hears a default 0 first, but a tracked action must not see it.
        // Live(sum) supplies the computed value, so the last entry is (2 + 10) * 2 = 24 and no
        // entry is 0.
        using var tracking = Reactive.Track(() => seen.Add(Reactive.Live(sum) * 2));

        MutableObservable.ApplyUpdateBatch();
        _a.Value = 2;
        MutableObservable.ApplyUpdateBatch();

        Assert.Equal(24, seen[^1]);
        Assert.DoesNotContain(0, seen);
    }

    [Fact]
    public void PropagatesAValueToAnEvent()
    {
        List<int> raised = [];
        SceneEvent<int> changed = new() { raised.Add };

        // The first run raises the event too, which is why 1 comes before 4. Without an event
        // there is nothing to propagate and the result is null.
        using var propagation = Reactive.Propagation(() => Reactive.Live(_a), changed);
        _a.Value = 4;

        Assert.Equal([1, 4], raised);
        Assert.Null(Reactive.Propagation(() => 1, null));
    }

    [Fact]
    public void AppliesTheBatchInTheNextFrame()
    {
        BatchEffectMutator mutator = new() { Enabled = false };
        Show(new SceneObject("Batch") { mutator });
        MutableObservable<int> value = new(1);

        // Reset enables the mutator, which applies the batch in the next frame and disables itself
        // again, so it costs nothing while no change is pending.
        value.Reset(2);
        Assert.Equal((1, true), (value.Value, mutator.Enabled));
        Host.Step();
        Assert.Equal((2, false), (value.Value, mutator.Enabled));

        mutator.Object.DestroyNow();
        value.Reset(3);
        Host.Step();
        Assert.Equal(2, value.Value);
        // With the mutator destroyed, the 3 is still pending. The batch is reached through static
        // members, so it is applied here rather than left for another test.
        MutableObservable.ApplyUpdateBatch();
    }

    [Fact]
    public void StoresAnObservableText()
    {
        PlayerPrefsMutableObservable name = new("name");
        List<string> heard = [];
        var completions = 0;
        name.Subscribe(heard.Add);

        name.Swap(_ => "Mira", () => completions++);
        // Swapping in an equal value notifies no listener, yet the completion callback still runs.
        name.Swap(_ => "Mira", () => completions++);

        Assert.Equal(["", "Mira"], heard);
        Assert.Equal(2, completions);
        // A second instance with the same key reads what the first one stored.
        Assert.Equal("Mira", new PlayerPrefsMutableObservable("name").Value);
    }

    /// <summary>
    /// Division truncates towards zero, so -7 / 2 is -3. The last two rows are cases where plain C#
    /// division throws: a zero divisor yields 0, and int.MinValue / -1, whose true result is one
    /// above int.MaxValue, yields int.MinValue.
    /// </summary>
    [Theory]
    [InlineData(7, 2, 3)]
    [InlineData(-7, 2, -3)]
    [InlineData(7, 0, 0)]
    [InlineData(int.MinValue, -1, int.MinValue)]
    public void DividesIntegersSafely(int a, int b, int expected) =>
        Assert.Equal(expected, new Observable<int>(a).DivideBy(new Observable<int>(b)).Value);

    [Theory]
    [InlineData(2.5, 2)]
    [InlineData(3.5, 4)]
    [InlineData(-2.5, -2)]
    [InlineData(-2147483648.5, int.MinValue)]
    public void RoundsHalvesToEven(double value, int expected) =>
        Assert.Equal(expected, new Observable<double>(value).RoundToInt().Value);

    [Fact]
    public void IgnoresValuesThatCannotBeRounded()
    {
        Observable<double> source = new(4);
        List<int> heard = [];
        var rounded = source.RoundToInt();
        rounded.Subscribe(heard.Add);

        source.Value = double.NaN;
        // The even neighbour is 2147483648, one above int.MaxValue. Like NaN it has no int result,
        // so the listener hears nothing and the last valid value stands.
        source.Value = 2147483647.5;
        source.Value = 5;

        Assert.Equal([4, 5], heard);
    }

    [Fact]
    public void ExpressionsReportOnlyTheirOwnChanges()
    {
        List<bool> heard = [];
        // Not greater is false for 10 > 1 and stays false for 10 > 5, so a = 5 is not reported.
        // With a = 50 it turns true.
        var isGreater = _b.GreaterThan(_a).Not();
        isGreater.Subscribe(heard.Add);
        var all = Expression.Apply((a, b, c, d) => $"{a} {b} {c} {d}", _a, _b, _a.Plus(_b), _b.Minus(_a).ToDouble());

        _a.Value = 5;
        _a.Value = 50;

        Assert.Equal([false, true], heard);
        Assert.Equal("50 10 60 -40", all.Value);
        // The comparison follows the == operator, for which NaN differs from itself, and not
        // double.Equals, which would return true.
        Assert.False(new Observable<double>(double.NaN).EqualTo(new Observable<double>(double.NaN)).Value);
    }
}
