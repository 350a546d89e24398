using Orvo.Core;
using Tamsil;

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

        DynamicDisposable End(string name)
        {
            DynamicDisposable end = new();
            end.OnDispose(() => ended.Add(name));
            return end;
        }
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
}
