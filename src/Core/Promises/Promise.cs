namespace Orvo.Core;

/// <summary>The result of an operation without a value. Handlers run in their order, on the thread that settles the
/// promise, during that call. If it is settled already, they run at once.</summary>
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

    /// <summary>Handles an error. The returned promise resolves after that.</summary>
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

    /// <summary>Runs the handler in either case, and returns a promise with the same result.</summary>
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

    /// <summary>Settles the other promise in the same way as this one.</summary>
    public void Forward(Promise next) => WhenSettled(() =>
    {
        if (Error is not null)
            next.TryReject(Error);
        else
            next.TryResolve();
    });

    public PromiseAwaiter GetAwaiter() => new(this);

    /// <summary>Returns a promise that resolves when all of these have, or rejects with the first error.</summary>
    public static Promise All(params IEnumerable<PromiseBase> promises)
    {
        var all = new Promise();
        PromiseBase[] list = [.. promises];
        var pendingCount = list.Length;
        if (pendingCount == 0)
            all.Resolve();
        foreach (var promise in list)
        {
            promise.WhenSettled(() =>
            {
                if (promise.Error is not null)
                    all.TryReject(promise.Error);
                else if (Interlocked.Decrement(ref pendingCount) == 0)
                    all.TryResolve();
            });
        }

        return all;
    }

    /// <summary>Returns a promise for all results, in the order of the promises.</summary>
    public static Promise<IReadOnlyList<T>> All<T>(params IEnumerable<Promise<T>> promises)
    {
        Promise<T>[] list = [.. promises];
        return All((IEnumerable<PromiseBase>)list).Then<IReadOnlyList<T>>(() => [.. list.Select(p => p.Value)]);
    }

    /// <summary>Returns a promise with the result of whichever of these is settled first.</summary>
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
