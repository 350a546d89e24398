using System.Diagnostics;

namespace Backend;

/// <summary>Where calls wait, and how they run on the cloud's thread. Each device's are answered in order; among devices,
/// next comes whoever has used least of the thread's time. Changes that follow one another are committed together, for a
/// commit costs more than most of them.</summary>
internal sealed class Dispatcher(CloudCore cloud)
{
    /// <summary>The answer of a change that others would have to wait for. What it has done so far is committed, and it
    /// is made again in one of the next turns.</summary>
    public static readonly object Unfinished = new();

    /// <summary>Then the thread does what else there is, and goes on.</summary>
    private static readonly TimeSpan LongestTurn = TimeSpan.FromMilliseconds(5);

    private readonly Lock _lock = new();

    /// <summary>Devices whose next request may begin.</summary>
    private readonly FairQueue<Caller> _ready = new();
    private bool _isTurnComing;
    private long _turnBegan;
    private Caller? _running;
    private long _runningSince;

    /// <summary>From any thread.</summary>
    public void Enqueue(Request request)
    {
        lock (_lock)
        {
            request.Caller.Requests.AddLast(request);
            if (request.Caller.IsBusy || request.Caller.Requests.Count > 1)
                return;
        }

        MakeReady(request.Caller);
    }

    /// <summary>The device's next request need not wait any more.</summary>
    private void Release(Caller caller)
    {
        lock (_lock)
        {
            caller.IsBusy = false;
            if (caller.Requests.Count == 0)
                return;
        }

        MakeReady(caller);
    }

    private void MakeReady(Caller caller)
    {
        lock (_lock)
        {
            _ready.Enqueue(caller, caller.Address, caller.AccountAt(cloud.Now), caller);
            if (_isTurnComing)
                return;
            _isTurnComing = true;
        }

        BeginTurn();
    }

    private void BeginTurn()
    {
        // What was asked before the cloud closes is still done.
        if (!cloud.Do(TakeTurn) && SynchronizationContext.Current is CloudThread)
            TakeTurn();
    }

    private void TakeTurn()
    {
        _turnBegan = Stopwatch.GetTimestamp();
        try
        {
            for (var next = Dequeue(); next is not null;)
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
        finally
        {
            lock (_lock)
                _isTurnComing = !_ready.IsEmpty;
            if (_isTurnComing)
                BeginTurn();
        }
    }

    /// <summary>Null if nothing waits, or if the turn is over.</summary>
    private Request? Dequeue()
    {
        lock (_lock)
        {
            var now = Stopwatch.GetTimestamp();
            if (_running is { } last)
                _ready.Charge(now - _runningSince, last.Address, last.AccountAt(cloud.Now), last);
            _running = null;
            while (Stopwatch.GetElapsedTime(_turnBegan, now) < LongestTurn && _ready.TryDequeue(out var caller))
            {
                var request = caller.Requests.First!.Value;
                caller.Requests.RemoveFirst();
                if (!caller.HasLeft && !caller.HasToWait)
                {
                    (_running, _runningSince, caller.IsBusy) = (caller, now, true);
                    request.WritesBefore = cloud.Store.Writes;
                    return request;
                }

                // The device comes again with all that has no answer.
                request.Drop();
                foreach (var other in caller.Requests)
                    other.Drop();
                caller.Requests.Clear();
            }

            return null;
        }
    }

    /// <summary>All changes that follow this one, too, as long as the turn lasts. What is refused takes back only
    /// itself.</summary>
    /// <returns>The request after them.</returns>
    private Request? Commit(Request first)
    {
        List<Request> batch = [first];
        List<Task<object?>> answers = [];
        Request? next = null;
        try
        {
            cloud.Commit(() =>
            {
                // Where the first one fails, there is nothing else to keep.
                answers.Add(Task.FromResult(Change(first)));
                while (Dequeue() is { } request)
                {
                    if (!cloud.IsChange(request))
                    {
                        next = request;
                        break;
                    }

                    batch.Add(request);
                    answers.Add(ChangeApart(request));
                }

                return true;
            });
        }
        catch (Exception error) when (batch.Count == 1 || cloud.Store.IsLost)
        {
            answers = batch.ConvertAll(request => Task.FromException<object?>(Refuse(request, error)));
            // Where not even the transaction could begin.
            Begin(first);
        }
        catch (Exception)
        {
            // The database has taken back all of them, as on a full disk. There may be room for some.
            answers = batch.ConvertAll(CommitAlone);
        }

        foreach (var (request, answer) in batch.Zip(answers))
            if (answer is { IsCompletedSuccessfully: true, Result: { } value } && value == Unfinished)
                Repeat(request);
            else
                request.Answer(answer);
        return next ?? Dequeue();
    }

    private void Repeat(Request request)
    {
        lock (_lock)
            request.Caller.Requests.AddFirst(request);
        Release(request.Caller);
    }

    private Task<object?> CommitAlone(Request request)
    {
        try
        {
            return request.Caller.HasToWait ? throw new LaterException("The database has taken it back.")
                : Task.FromResult(cloud.Commit(() => Change(request)));
        }
        catch (Exception error)
        {
            return Task.FromException<object?>(Refuse(request, error));
        }
    }

    /// <exception cref="InvalidOperationException">The database has ended the transaction.</exception>
    private Task<object?> ChangeApart(Request request)
    {
        try
        {
            return Task.FromResult(cloud.Store.WriteApart(() => Change(request)));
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
            return answer = cloud.Change(request);
        }
        catch (Exception error)
        {
            throw Refuse(request, error);
        }
        finally
        {
            if (answer != Unfinished)
                Begin(request);
        }
    }

    /// <summary>The device's next request doesn't wait for the answer.</summary>
    private void Begin(Request request)
    {
        if (request.Begun.IsCompleted)
            return;
        Release(request.Caller);
        request.Begin();
    }

    private async Task AnswerAsync(Request request, Task<object?> answer)
    {
        if (cloud.IsBeside(request.Name))
            Begin(request);
        request.Begin();
        try
        {
            await answer;
        }
        catch (Exception error)
        {
            answer = Task.FromException<object?>(Refuse(request, error));
        }

        request.Answer(answer);
        if (!cloud.IsBeside(request.Name))
            Release(request.Caller);
    }

    /// <returns>What the device is told.</returns>
    private Exception Refuse(Request request, Exception error)
    {
        error = cloud.Explain(error);
        // The device comes again with all that has no answer, in order.
        if (error is LaterException && request.Data.CallNumber > 0)
            request.Caller.HasToWait = true;
        return error;
    }
}
