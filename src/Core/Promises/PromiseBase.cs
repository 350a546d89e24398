using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// A promise was settled a second time.
public sealed class PromiseStateException(PromiseState state)
    : InvalidOperationException($"The promise is already {state.ToString().ToLowerInvariant()}.");

public enum PromiseState
{
    Pending,
    Resolved,
    Rejected,
}

/// What promises with and without a value share: the state, and the handlers that wait for it to settle.
public abstract class PromiseBase
{
    private readonly Lock _gate = new();
    private List<Action>? _handlers;
    private Exception? _error;
    private volatile PromiseState _state;

    public PromiseState State => _state;
    public bool IsPending => _state == PromiseState.Pending;
    public bool IsResolved => _state == PromiseState.Resolved;
    public bool IsRejected => _state == PromiseState.Rejected;

    /// Cancelling is a failure of its own kind.
    public bool IsCancelled => _error is OperationCanceledException;

    public Exception? Error => _error;

    public void Reject(Exception error)
    {
        if (!TryReject(error))
            throw new PromiseStateException(_state);
    }

    public void Cancel() => Reject(new OperationCanceledException());

    /// For promises that several paths can settle.
    public bool TryReject(Exception error)
    {
        ArgumentNullException.ThrowIfNull(error);
        return Settle(PromiseState.Rejected, () => _error = error);
    }

    /// Calls the handler once the promise is settled either way: inside the settling call, or at once.
    public void WhenSettled(Action handler)
    {
        lock (_gate)
        {
            if (IsPending)
            {
                (_handlers ??= []).Add(handler);
                return;
            }
        }

        Run(handler);
    }

    protected bool Settle(PromiseState state, Action store)
    {
        List<Action>? handlers;
        lock (_gate)
        {
            if (!IsPending)
                return false;
            store();
            _state = state;
            handlers = _handlers;
            _handlers = null;
        }

        if (handlers is not null)
            foreach (var handler in handlers)
                Run(handler);
        return true;
    }

    /// One that fails must not keep the next from hearing, nor look like a failure of whoever settles.
    private static void Run(Action handler)
    {
        try
        {
            handler();
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    internal void ThrowUnlessResolved()
    {
        if (_error is not null)
            ExceptionDispatchInfo.Throw(_error);
        if (IsPending)
            throw new InvalidOperationException("Promise has no result yet");
    }

    /// Goes on with the work once this promise has resolved; a rejection passes by it.
    protected TNext Derive<TNext>(TNext next, Action<TNext> work) where TNext : PromiseBase
    {
        WhenSettled(() =>
        {
            if (Error is not null)
                next.TryReject(Error);
            else
                Guard(next, () => work(next));
        });
        return next;
    }

    /// Runs a handler's work and lets the derived promise carry its exception.
    protected static void Guard(PromiseBase derived, Action work)
    {
        try
        {
            work();
        }
        catch (Exception error)
        {
            if (!derived.TryReject(error))
                Log.Error(error);
        }
    }

    /// An await resumes inside the settling call when that happens on the thread it began on,
    /// and is posted back there otherwise.
    internal void Resume(Action continuation)
    {
        var context = SynchronizationContext.Current;
        WhenSettled(() =>
        {
            if (context is null || SynchronizationContext.Current == context)
                continuation();
            else
                context.Post(static state => ((Action)state!)(), continuation);
        });
    }
}
