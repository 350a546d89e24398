using System.Diagnostics;

namespace Backend;

/// <summary>Queues calls and runs them on the cloud's thread. The calls of a device run in order; among devices, the
/// one that has used least time is next. Successive changes share one commit, since a commit takes longer than most
/// changes.</summary>
internal sealed class Dispatcher(CloudCore cloud, CallHandlers handlers)
{
    /// <summary>Returned by a long change that isn't complete. Its work so far is committed, and it is called again
    /// later, so that other calls run in between.</summary>
    public static readonly object Unfinished = new();

    /// <summary>How long a turn lasts. A turn is one job of the cloud's thread, in which several calls run; after it,
    /// the thread does its other jobs.</summary>
    public static readonly TimeSpan MaxTurnTime = TimeSpan.FromMilliseconds(5);

    private readonly Lock _lock = new();

    /// <summary>Devices whose next request may begin.</summary>
    private readonly FairQueue<Caller> _readyCallers = new();
    private bool _isTurnQueued;
    private long _turnStart;

    /// <summary>The device whose call was dequeued last; null if its time was charged.</summary>
    private Caller? _runningCaller;

    /// <summary>Until when all time was charged.</summary>
    private long _chargedUntil;

    /// <summary>Queues a call. Can be called from any thread.</summary>
    public void Enqueue(Request request)
    {
        lock (_lock)
            request.Caller.PendingRequests.AddLast(request);
        QueueNext(request.Caller);
    }

    /// <summary>Queues a call and returns its answer. Can be called from any thread.</summary>
    public Task<object?> AnswerAsync(Caller caller, string name, CallData data)
    {
        TaskCompletionSource<object?> answer = new();
        Enqueue(new(caller, name, data, (_, task) => answer.SetFromTask(task)));
        return answer.Task;
    }

    /// <summary>Runs long work as separate commits, so that other calls are answered in between.</summary>
    /// <param name="address">The network address on whose behalf the work is done, and which its time is charged
    /// to.</param>
    public async Task CommitEachAsync(string address, IEnumerable<Action> parts)
    {
        Caller caller = new() { NetworkAddress = address };
        foreach (var part in parts)
        {
            TaskCompletionSource<object?> done = new();
            Enqueue(new(caller, "", default, (_, answer) => done.SetFromTask(answer)) { InternalChange = part });
            await done.Task;
        }
    }

    /// <summary>Charges time to a device, which was used because of its earlier calls.</summary>
    /// <param name="ticks">The time in ticks of <see cref="Stopwatch"/>.</param>
    public void Charge(Caller caller, long ticks)
    {
        lock (_lock)
            _readyCallers.Charge(ticks, caller.NetworkAddress, caller.GetAccountKey(cloud.Now), caller);
    }

    /// <summary>Queues the device if its next call may run now.</summary>
    private void QueueNext(Caller caller)
    {
        lock (_lock)
        {
            if (caller.State != CallerState.Idle || caller.PendingRequests.Count == 0)
                return;
            caller.State = CallerState.Ready;
            _readyCallers.Enqueue(caller, caller.NetworkAddress, caller.GetAccountKey(cloud.Now), caller);
            if (_isTurnQueued)
                return;
            _isTurnQueued = true;
        }

        BeginTurn();
    }

    /// <summary>Lets the device's next call run.</summary>
    private void Release(Request request)
    {
        if (request.Released.IsCompleted)
            return;
        request.MarkReleased();
        request.Caller.State = CallerState.Idle;
        QueueNext(request.Caller);
    }

    private void BeginTurn()
    {
        // While the cloud is closing, run the remaining calls directly.
        if (!cloud.Post(RunTurn) && SynchronizationContext.Current is CloudThread)
            RunTurn();
    }

    private void RunTurn()
    {
        _turnStart = _chargedUntil = Stopwatch.GetTimestamp();
        try
        {
            for (var next = Dequeue(); next is not null;)
            {
                if (handlers.IsChange(next))
                {
                    next = Commit(next);
                }
                else
                {
                    AnswerAsync(next).LogErrors();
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
                Charge(last, now - _chargedUntil);
            (_runningCaller, _chargedUntil) = (null, now);
            while (Stopwatch.GetElapsedTime(_turnStart, now) < MaxTurnTime && _readyCallers.TryDequeue(out var caller))
            {
                var request = caller.PendingRequests.First!.Value;
                if (!caller.IsDisconnected && !caller.MustRetry)
                {
                    caller.PendingRequests.RemoveFirst();
                    caller.State = CallerState.Running;
                    _runningCaller = caller;
                    request.WriteCountBefore = cloud.Store.WriteCount;
                    return request;
                }

                // The device will repeat all unanswered calls.
                foreach (var dropped in caller.PendingRequests)
                    dropped.MarkReleased();
                caller.PendingRequests.Clear();
                caller.State = CallerState.Idle;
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
                answers.Add(Task.FromResult(Change(first)));
                while (Dequeue() is { } request)
                {
                    if (!handlers.IsChange(request))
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
            Release(first);
        }
        catch (Exception)
        {
            // All of them were rolled back, as on a full disk. Try them one by one, since some may still fit.
            answers = batch.ConvertAll(CommitAlone);
        }

        ChargeCommit(batch);
        foreach (var (request, answer) in batch.Zip(answers))
        {
            if (answer is { IsCompletedSuccessfully: true, Result: { } value } && value == Unfinished)
                Requeue(request);
            else
                request.Answer(answer);
        }

        return next ?? Dequeue();
    }

    /// <summary>Charges the time of a commit and its notifications to all devices that took part in it.</summary>
    private void ChargeCommit(List<Request> batch)
    {
        var now = Stopwatch.GetTimestamp();
        foreach (var request in batch)
            Charge(request.Caller, (now - _chargedUntil) / batch.Count);
        _chargedUntil = now;
    }

    /// <summary>Lets an unfinished change go on later, before the device's next call.</summary>
    private void Requeue(Request request)
    {
        lock (_lock)
        {
            request.Caller.PendingRequests.AddFirst(request);
            request.Caller.State = CallerState.Idle;
        }

        QueueNext(request.Caller);
    }

    private Task<object?> CommitAlone(Request request)
    {
        try
        {
            return request.Caller.MustRetry ? throw new RetryLaterException("An earlier call has to be repeated first.")
                : Task.FromResult(cloud.Commit(() => Change(request)));
        }
        catch (Exception error)
        {
            // A long change that isn't complete hasn't let the device's next call run.
            Release(request);
            return Task.FromException<object?>(ProcessError(request, error));
        }
    }

    /// <exception cref="InvalidOperationException">The database has ended the transaction.</exception>
    private Task<object?> ChangeInSavepoint(Request request)
    {
        try
        {
            return Task.FromResult(cloud.DiskQuota.RunWithRefund(
                () => cloud.Store.WriteInSavepoint(() => Change(request))));
        }
        catch (Exception error) when (error is not InvalidOperationException)
        {
            return Task.FromException<object?>(error);
        }
    }

    private object? Change(Request request)
    {
        object? answer = null;
        try
        {
            cloud.Commits.Writer = request.Caller;
            return answer = handlers.Change(request);
        }
        catch (Exception error)
        {
            throw ProcessError(request, error);
        }
        finally
        {
            cloud.Commits.Writer = null;
            if (answer != Unfinished)
                Release(request);
        }
    }

    private async Task AnswerAsync(Request request)
    {
        var answer = handlers.AnswerAsync(request);
        if (handlers.IsConcurrent(request))
            Release(request);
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
        Release(request);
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
