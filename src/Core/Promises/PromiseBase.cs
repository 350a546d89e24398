using System.Runtime.ExceptionServices;

namespace Orvo.Core;

/// <summary>Thrown if a promise is settled a second time.</summary>
public sealed class PromiseStateException(PromiseState state)
    : InvalidOperationException($"The promise is already {state.ToString().ToLowerInvariant()}.");

public enum PromiseState
{
    Pending,
    Resolved,
    Rejected,
}

/// <summary>The base of promises with and without a value: the state, and the handlers that wait for it.</summary>
public abstract class PromiseBase
{
    private readonly Lock _lock = new();
    private List<Action>? _handlers;
    private Exception? _error;
    private volatile bool _isErrorRead;
    private volatile PromiseState _state;

    public PromiseState State => _state;
    public bool IsPending => _state == PromiseState.Pending;
    public bool IsResolved => _state == PromiseState.Resolved;
    public bool IsRejected => _state == PromiseState.Rejected;

    /// <summary>Whether the promise was cancelled, which also counts as rejected.</summary>
    public bool IsCancelled => _error is OperationCanceledException;

    public Exception? Error
    {
        get
        {
            if (_error is not null)
                _isErrorRead = true;
            return _error;
        }
    }

    public void Reject(Exception error)
    {
        if (!TryReject(error))
            throw new PromiseStateException(_state);
    }

    public void Cancel() => Reject(new OperationCanceledException());

    /// <summary>Rejects the promise, unless it is already settled.</summary>
    public bool TryReject(Exception error)
    {
        ArgumentNullException.ThrowIfNull(error);
        return Settle(PromiseState.Rejected, () => _error = error);
    }

    /// <summary>Calls the handler when the promise is resolved or rejected, or at once if it is already.</summary>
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

    protected bool Settle(PromiseState state, Action storeResult)
    {
        List<Action>? handlers;
        lock (_lock)
        {
            if (!IsPending)
                return false;
            storeResult();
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

    /// <summary>Runs a handler, and logs its exception, which concerns neither the other handlers nor the code that
    /// settles the promise.</summary>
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
        if (Error is not null)
            ExceptionDispatchInfo.Throw(Error);
        if (IsPending)
            throw new InvalidOperationException("Promise has no result yet");
    }

    /// <summary>Does the work when this promise has resolved. A rejection is passed on.</summary>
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

    /// <summary>Runs a handler's work, and rejects the derived promise with its exception.</summary>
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
            else
                derived.LogUnlessRead();
        }
    }

    /// <summary>Logs the error if nothing reads it in this frame. Posted twice, since the late steps of a frame run after
    /// its posted callbacks.</summary>
    private void LogUnlessRead() => MainThread.Post(() => MainThread.Post(() =>
    {
        if (!_isErrorRead)
            Log.Failure(_error!);
    }));

    /// <summary>Continues an await: during the call that settles the promise if that is on the awaiting thread, or else
    /// posted to that thread.</summary>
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
