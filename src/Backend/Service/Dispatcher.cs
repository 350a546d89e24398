using System.Diagnostics;

namespace Backend;

/// <summary>Queues calls and runs them on the cloud's thread. The calls of a device run in order; among devices, the
/// one that has used least time is next. Successive changes share one commit, since a commit takes longer than most
/// changes.</summary>
internal sealed class Dispatcher(CloudCore cloud)
{
    /// <summary>Returned by a long change that isn't complete. Its work so far is committed, and it is called again
    /// later, so that other calls run in between.</summary>
    public static readonly object Unfinished = new();

    /// <summary>How long a turn lasts. A turn is one job of the cloud's thread, in which several calls run; after it,
    /// the thread does its other jobs.</summary>
    private static readonly TimeSpan MaxTurnTime = TimeSpan.FromMilliseconds(5);

    private readonly Lock _lock = new();

    /// <summary>Devices whose next request may begin.</summary>
    private readonly FairQueue<Caller> _readyCallers = new();
    private bool _isTurnQueued;
    private long _turnStart;
    private Caller? _runningCaller;
    private long _runningStart;

    /// <summary>Queues a call. Can be called from any thread.</summary>
    public void Enqueue(Request request)
    {
        lock (_lock)
        {
            request.Caller.PendingRequests.AddLast(request);
            if (request.Caller.IsBusy || request.Caller.PendingRequests.Count > 1)
                return;
        }

        MakeReady(request.Caller);
    }

    /// <summary>Lets the device's next call run.</summary>
    private void Release(Caller caller)
    {
        lock (_lock)
        {
            caller.IsBusy = false;
            if (caller.PendingRequests.Count == 0)
                return;
        }

        MakeReady(caller);
    }

    private void MakeReady(Caller caller)
    {
        lock (_lock)
        {
            _readyCallers.Enqueue(caller, caller.NetworkAddress, caller.GetAccountKey(cloud.Now), caller);
            if (_isTurnQueued)
                return;
            _isTurnQueued = true;
        }

        BeginTurn();
    }

    private void BeginTurn()
    {
        // While the cloud is closing, run the remaining calls directly.
        if (!cloud.Post(RunTurn) && SynchronizationContext.Current is CloudThread)
            RunTurn();
    }

    private void RunTurn()
    {
        _turnStart = Stopwatch.GetTimestamp();
        try
        {
            for (var next = Dequeue(); next is not null;)
            {
                if (cloud.IsChange(next))
                {
                    next = Commit(next);
                }
                else
                {
                    AnswerAsync(next, cloud.AnswerAsync(next)).LogErrors();
                    next = Dequeue();
                }
            }
        }
        finally
        {
            bool hasMore;
            lock (_lock)
            {
                hasMore = !_readyCallers.IsEmpty;
                _isTurnQueued = hasMore;
            }

            if (hasMore)
                BeginTurn();
        }
    }

    /// <summary>Returns the next call; null if none waits, or the turn's time is over.</summary>
    private Request? Dequeue()
    {
        lock (_lock)
        {
            var now = Stopwatch.GetTimestamp();
            if (_runningCaller is { } last)
                _readyCallers.Charge(now - _runningStart, last.NetworkAddress, last.GetAccountKey(cloud.Now), last);
            _runningCaller = null;
            while (Stopwatch.GetElapsedTime(_turnStart, now) < MaxTurnTime && _readyCallers.TryDequeue(out var caller))
            {
                var request = caller.PendingRequests.First!.Value;
                caller.PendingRequests.RemoveFirst();
                if (!caller.IsDisconnected && !caller.MustRetry)
                {
                    (_runningCaller, _runningStart, caller.IsBusy) = (caller, now, true);
                    request.WriteCountBefore = cloud.Store.WriteCount;
                    return request;
                }

                // The device will repeat all unanswered calls.
                request.MarkEnded();
                foreach (var other in caller.PendingRequests)
                    other.MarkEnded();
                caller.PendingRequests.Clear();
            }

            return null;
        }
    }

    /// <summary>Commits a change together with those that follow it. One that fails is rolled back alone.</summary>
    /// <returns>The call after them; null if there is none.</returns>
    private Request? Commit(Request first)
    {
        List<Request> batch = [first];
        List<Task<object?>> answers = [];
        Request? next = null;
        try
        {
            cloud.Commit(() =>
            {
                // The first one needs no savepoint: if it fails, there is nothing else to commit.
                answers.Add(Task.FromResult(ApplyChange(first)));
                while (Dequeue() is { } request)
                {
                    if (!cloud.IsChange(request))
                    {
                        next = request;
                        break;
                    }

                    batch.Add(request);
                    answers.Add(ChangeInSavepoint(request));
                }

                return true;
            });
        }
        catch (Exception error) when (batch.Count == 1 || cloud.Store.IsLost)
        {
            answers = batch.ConvertAll(request => Task.FromException<object?>(ProcessError(request, error)));
            // The transaction may have failed before the change began.
            MarkBegun(first);
        }
        catch (Exception)
        {
            // All of them were rolled back, as on a full disk. Try them one by one, since some may still fit.
            answers = batch.ConvertAll(CommitAlone);
        }

        foreach (var (request, answer) in batch.Zip(answers))
        {
            if (answer is { IsCompletedSuccessfully: true, Result: { } value } && value == Unfinished)
                Requeue(request);
            else
                request.Answer(answer);
        }

        return next ?? Dequeue();
    }

    private void Requeue(Request request)
    {
        lock (_lock)
            request.Caller.PendingRequests.AddFirst(request);
        Release(request.Caller);
    }

    private Task<object?> CommitAlone(Request request)
    {
        try
        {
            return request.Caller.MustRetry ? throw new RetryLaterException("An earlier call has to be repeated first.")
                : Task.FromResult(cloud.Commit(() => ApplyChange(request)));
        }
        catch (Exception error)
        {
            // A long change that isn't complete hasn't let the device's next call run.
            MarkBegun(request);
            return Task.FromException<object?>(ProcessError(request, error));
        }
    }

    /// <exception cref="InvalidOperationException">The database has ended the transaction.</exception>
    private Task<object?> ChangeInSavepoint(Request request)
    {
        try
        {
            return Task.FromResult(cloud.DiskQuota.RunWithRefund(
                () => cloud.Store.WriteInSavepoint(() => ApplyChange(request))));
        }
        catch (Exception error) when (error is not InvalidOperationException)
        {
            return Task.FromException<object?>(error);
        }
    }

    private object? ApplyChange(Request request)
    {
        object? answer = null;
        try
        {
            return answer = cloud.ApplyChange(request);
        }
        catch (Exception error)
        {
            throw ProcessError(request, error);
        }
        finally
        {
            if (answer != Unfinished)
                MarkBegun(request);
        }
    }

    /// <summary>Marks a call as begun, and lets the device's next call run.</summary>
    private void MarkBegun(Request request)
    {
        if (request.Begun.IsCompleted)
            return;
        Release(request.Caller);
        request.MarkBegun();
    }

    private async Task AnswerAsync(Request request, Task<object?> answer)
    {
        if (cloud.IsConcurrent(request.Name))
            MarkBegun(request);
        request.MarkBegun();
        try
        {
            await answer;
        }
        catch (Exception error)
        {
            answer = Task.FromException<object?>(ProcessError(request, error));
        }

        request.Answer(answer);
        if (!cloud.IsConcurrent(request.Name))
            Release(request.Caller);
    }

    /// <returns>The error for the device.</returns>
    private Exception ProcessError(Request request, Exception error)
    {
        error = cloud.ToDeviceError(error);
        // The device will repeat all unanswered calls in order, so none may run before this one.
        if (error is RetryLaterException && request.Data.CallNumber > 0)
            request.Caller.MustRetry = true;
        return error;
    }
}
