using Orvo.Core;
using Tamsil;
using Tamsil.Collections;

namespace Core.Tests;

public sealed class LifetimeTests
{
    [Fact]
    public void EverythingEndsOnceInOrderAndWhatComesLaterEndsAtOnce()
    {
        List<string> ended = [];
        DynamicDisposable lifetime = new();
        Observable<int> number = new(1);
        List<int> heard = [];
        lifetime.OnDispose(() => ended.Add("first"));
        lifetime.SubscribeForLifetime(number, heard.Add);
        IDisposable second = End("second");
        Assert.Same(second, lifetime.Own(second));
        lifetime.Own(null, End("third"));
        lifetime.OnDispose(() => lifetime.OnDispose(() => ended.Add("last")));
        lifetime.OnDispose(lifetime.Dispose);
        number.Value = 2;
        lifetime.Dispose();
        lifetime.Dispose();
        number.Value = 3;
        lifetime.Own(End("late"));
        lifetime.SubscribeForLifetime(number, heard.Add);
        Assert.Equal(["first", "second", "third", "last", "late"], ended);
        Assert.Equal([1, 2], heard);

        ActionDisposable End(string name) => new(() => ended.Add(name));
    }

    [Fact]
    public void AFailureKeepsNothingElseFromEnding()
    {
        List<string> ended = [];
        DynamicDisposable lifetime = new();
        lifetime.OnDispose(() => ended.Add("before"), () => throw new IOException(), () => ended.Add("after"));
        Assert.Throws<IOException>(lifetime.Dispose);
        lifetime.Dispose();
        Assert.Equal(["before", "after"], ended);
    }

    [Fact]
    public void SequencesAreEqualByTheirElements()
    {
        Observable<SequenceValue<string[]>> names = new(SequenceValue.From<string[]>(["a", "b"]));
        var changes = 0;
        names.OnValueChanged += _ => changes++;
        names.Value = SequenceValue.From<string[]>(["a", "b"]);
        Assert.Equal(0, changes);
        Assert.Equal(new SequenceValue<string[]>(["a", "b"]).GetHashCode(), names.Value.GetHashCode());
        names.Value = SequenceValue.From<string[]>(["b", "a"]);
        names.Value = SequenceValue.From<string[]>(["b"]);
        Assert.Equal(2, changes);
        Assert.Equal<EnumerableValue<int>>(new ReadOnlyListValue<int>([1, 2]), new ReadOnlyListValue<int>([1, 2]));
    }
}
