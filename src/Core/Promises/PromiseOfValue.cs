namespace Orvo.Core;

/// A value that is there later. See <see cref="Promise"/> for when handlers run.
public sealed class Promise<T> : PromiseBase
{
    private T _value = default!;

    /// The value; throws the error of a rejected promise, and while the promise is pending.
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

    /// Handles the error; the returned promise carries no value, for there may be none.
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

    /// Puts another value in the place of a failure.
    public Promise<T> Catch(Func<Exception, T> handler)
    {
        var next = new Promise<T>();
        WhenSettled(() => Guard(next, () => next.TryResolve(Error is null ? _value : handler(Error))));
        return next;
    }

    /// Runs the handler either way and passes the outcome on.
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

    /// Settles the other promise as this one settles.
    public void Forward(Promise<T> next) => WhenSettled(() =>
    {
        if (Error is not null)
            next.TryReject(Error);
        else
            next.TryResolve(_value);
    });

    public PromiseAwaiter<T> GetAwaiter() => new(this);
}
