/*
 * Checks in what order a DynamicDisposable ends what it holds, and what becomes of registrations
 * made during or after its disposal. Callbacks add names to a list, so a missing, repeated or
 * misplaced one shows up in the comparison.
 */
using Tamsil;

namespace Core.Tests;

public sealed class LifetimeTests
{
    [Fact]
    public void DisposesEverythingOnceInOrder()
    {
        List<string> ended = [];
        DynamicDisposable lifetime = new();
        Observable<int> number = new(1);
        List<int> values = [];
        lifetime.OnDispose(() => ended.Add("first"));
        lifetime.SubscribeForLifetime(number, values.Add);
        IDisposable second = End("second");
        Assert.Same(second, lifetime.Own(second));
        lifetime.Own(null, End("third"));
        // Registers "last" while disposal is under way; it must still run, after "third".
        lifetime.OnDispose(() => lifetime.OnDispose(() => ended.Add("last")));
        // Disposing from inside a callback must neither recurse without end nor run an entry
        // twice.
        lifetime.OnDispose(lifetime.Dispose);
        number.Value = 2;
        lifetime.Dispose();
        lifetime.Dispose();
        number.Value = 3;
        // The lifetime has already ended, so "late" is disposed on being handed over, and the
        // subscription below adds nothing to values.
        lifetime.Own(End("late"));
        lifetime.SubscribeForLifetime(number, values.Add);
        Assert.Equal(["first", "second", "third", "last", "late"], ended);
        Assert.Equal([1, 2], values);

        DynamicDisposable End(string name)
        {
            DynamicDisposable end = new();
            end.OnDispose(() => ended.Add(name));
            return end;
        }
    }

    [Fact]
    public void DisposesTheRestAfterAFailure()
    {
        List<string> ended = [];
        DynamicDisposable lifetime = new();
        lifetime.OnDispose(() => ended.Add("before"), () => throw new IOException(), () => ended.Add("after"));
        Assert.Throws<IOException>(lifetime.Dispose);
        lifetime.Dispose();
        Assert.Equal(["before", "after"], ended);
    }
}
