namespace Orvo.Core;

/// <summary>The end of an operation that gives no value. Handlers run on the settling thread, inside the settling call,
/// in order of adding; on a settled promise at once.</summary>
public sealed class Promise : PromiseBase
{
    public static Promise Resolved()
    {
        var promise = new Promise();
        promise.Resolve();
        return promise;
    }

    public static Promise Rejected(Exception error)
    {
        var promise = new Promise();
        promise.Reject(error);
        return promise;
    }

    public void Resolve()
    {
        if (!TryResolve())
            throw new PromiseStateException(State);
    }

    public bool TryResolve() => Settle(PromiseState.Resolved, static () => { });

    public Promise Then(Action handler) => Derive(new Promise(), next =>
    {
        handler();
        next.TryResolve();
    });

    public Promise<T> Then<T>(Func<T> handler) => Derive(new Promise<T>(), next => next.TryResolve(handler()));

    public Promise Then(Func<Promise> handler) => Derive(new Promise(), next => handler().Forward(next));

    public Promise<T> Then<T>(Func<Promise<T>> handler) => Derive(new Promise<T>(), next => handler().Forward(next));

    /// <summary>The returned promise resolves once the error is handled.</summary>
    public Promise Catch(Action<Exception> handler)
    {
        var next = new Promise();
        WhenSettled(() => Guard(next, () =>
        {
            if (Error is not null)
                handler(Error);
            next.TryResolve();
        }));
        return next;
    }

    /// <summary>Runs the handler either way and passes the outcome on.</summary>
    public Promise Finally(Action handler)
    {
        var next = new Promise();
        WhenSettled(() => Guard(next, () =>
        {
            handler();
            Forward(next);
        }));
        return next;
    }

    /// <summary>Settles the other promise as this one settles.</summary>
    public void Forward(Promise next) => WhenSettled(() =>
    {
        if (Error is not null)
            next.TryReject(Error);
        else
            next.TryResolve();
    });

    public PromiseAwaiter GetAwaiter() => new(this);

    /// <summary>Resolves when all have; rejects with the first error.</summary>
    public static Promise All(params IEnumerable<PromiseBase> promises)
    {
        var all = new Promise();
        PromiseBase[] list = [.. promises];
        var left = list.Length;
        if (left == 0)
            all.Resolve();
        foreach (var promise in list)
        {
            promise.WhenSettled(() =>
            {
                if (promise.Error is not null)
                    all.TryReject(promise.Error);
                else if (Interlocked.Decrement(ref left) == 0)
                    all.TryResolve();
            });
        }

        return all;
    }

    /// <summary>Resolves with the results in the order of the list.</summary>
    public static Promise<IReadOnlyList<T>> All<T>(params IEnumerable<Promise<T>> promises)
    {
        Promise<T>[] list = [.. promises];
        return All((IEnumerable<PromiseBase>)list).Then<IReadOnlyList<T>>(() => [.. list.Select(p => p.Value)]);
    }

    /// <summary>Settles as the first of them settles.</summary>
    public static Promise Race(params IEnumerable<Promise> promises)
    {
        var first = new Promise();
        foreach (var promise in promises)
            promise.Forward(first);
        return first;
    }

    public static Promise<T> Race<T>(params IEnumerable<Promise<T>> promises)
    {
        var first = new Promise<T>();
        foreach (var promise in promises)
            promise.Forward(first);
        return first;
    }
}
