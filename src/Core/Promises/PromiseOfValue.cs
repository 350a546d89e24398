namespace Orvo.Core;

/// <summary>The future value of an operation. See <see cref="Promise"/> for when handlers run.</summary>
public sealed class Promise<T> : PromiseBase
{
    private T _value = default!;

    /// <summary>The value. Throws the promise's error if it is rejected, and an <see cref="InvalidOperationException"/>
    /// while it is pending.</summary>
    public T Value
    {
        get
        {
            ThrowUnlessResolved();
            return _value;
        }
    }

    public static Promise<T> Resolved(T value)
    {
        var promise = new Promise<T>();
        promise.Resolve(value);
        return promise;
    }

    public static Promise<T> Rejected(Exception error)
    {
        var promise = new Promise<T>();
        promise.Reject(error);
        return promise;
    }

    public void Resolve(T value)
    {
        if (!TryResolve(value))
            throw new PromiseStateException(State);
    }

    public bool TryResolve(T value) => Settle(PromiseState.Resolved, () => _value = value);

    public Promise Then(Action<T> handler) => Derive(new Promise(), next =>
    {
        handler(_value);
        next.TryResolve();
    });

    public Promise<TNext> Then<TNext>(Func<T, TNext> handler) =>
        Derive(new Promise<TNext>(), next => next.TryResolve(handler(_value)));

    public Promise Then(Func<T, Promise> handler) => Derive(new Promise(), next => handler(_value).Forward(next));

    public Promise<TNext> Then<TNext>(Func<T, Promise<TNext>> handler) =>
        Derive(new Promise<TNext>(), next => handler(_value).Forward(next));

    /// <summary>Handles an error. The returned promise has no value, since there may be none.</summary>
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

    /// <summary>Replaces an error by a value.</summary>
    public Promise<T> Catch(Func<Exception, T> handler)
    {
        var next = new Promise<T>();
        WhenSettled(() => Guard(next, () => next.TryResolve(Error is null ? _value : handler(Error))));
        return next;
    }

    /// <summary>Runs the handler in either case, and returns a promise with the same result.</summary>
    public Promise<T> Finally(Action handler)
    {
        var next = new Promise<T>();
        WhenSettled(() => Guard(next, () =>
        {
            handler();
            Forward(next);
        }));
        return next;
    }

    /// <summary>Settles the other promise in the same way as this one.</summary>
    public void Forward(Promise<T> next) => WhenSettled(() =>
    {
        if (Error is not null)
            next.TryReject(Error);
        else
            next.TryResolve(_value);
    });

    public PromiseAwaiter<T> GetAwaiter() => new(this);
}
