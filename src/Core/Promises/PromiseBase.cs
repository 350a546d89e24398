using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// <summary>A promise was settled a second time.</summary>
public sealed class PromiseStateException(PromiseState state)
    : InvalidOperationException($"The promise is already {state.ToString().ToLowerInvariant()}.");

public enum PromiseState
{
    Pending,
    Resolved,
    Rejected,
}

/// <summary>What promises with and without a value share: the state, and the handlers that wait for it to
/// settle.</summary>
public abstract class PromiseBase
{
    private readonly Lock _lock = new();
    private List<Action>? _handlers;
    private Exception? _error;
    private volatile PromiseState _state;

    public PromiseState State => _state;
    public bool IsPending => _state == PromiseState.Pending;
    public bool IsResolved => _state == PromiseState.Resolved;
    public bool IsRejected => _state == PromiseState.Rejected;

    /// <summary>Cancelling is a failure of its own kind.</summary>
    public bool IsCancelled => _error is OperationCanceledException;

    public Exception? Error => _error;

    public void Reject(Exception error)
    {
        if (!TryReject(error))
            throw new PromiseStateException(_state);
    }

    public void Cancel() => Reject(new OperationCanceledException());

    /// <summary>For promises that several paths can settle.</summary>
    public bool TryReject(Exception error)
    {
        ArgumentNullException.ThrowIfNull(error);
        return Settle(PromiseState.Rejected, () => _error = error);
    }

    /// <summary>Calls the handler once the promise is settled either way: inside the settling call, or at
    /// once.</summary>
    public void WhenSettled(Action handler)
    {
        lock (_lock)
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
        lock (_lock)
        {
            if (!IsPending)
                return false;
            store();
            _state = state;
            handlers = _handlers;
            _handlers = null;
        }

        if (handlers is not null)
        {
            foreach (var handler in handlers)
                Run(handler);
        }

        return true;
    }

    /// <summary>One that fails must not keep the next from hearing, nor look like a failure of whoever
    /// settles.</summary>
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

    /// <summary>Goes on with the work once this promise has resolved; a rejection passes by it.</summary>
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

    /// <summary>Runs a handler's work and lets the derived promise carry its exception.</summary>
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

    /// <summary>An await resumes inside the settling call when that happens on the thread it began on, and is posted
    /// back there otherwise.</summary>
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
