using System.Data.Common;

namespace Backend;

/// <summary>Removes the database nodes of accounts that were deleted or abandoned. It works in small batches, so that
/// the cloud can answer other calls in between, and continues after an error or a restart.</summary>
internal sealed class AccountRemoval(CloudCore cloud, AccountStore accounts)
{
    /// <summary>How often unfinished removals are searched for.</summary>
    private const int RetryMilliseconds = 60_000;

    private readonly HashSet<string> _running = [];
    private long _nextRetry;

    /// <summary>Continues removals that this or another server has begun and not finished. Does nothing if called again
    /// within a minute.</summary>
    public void Continue()
    {
        var now = Environment.TickCount64;
        if (now < _nextRetry)
            return;
        _nextRetry = now + RetryMilliseconds;
        foreach (var uid in accounts.FindClosed().Except(_running).ToList())
            FinishAsync(uid, "", clearsLog: true).LogErrors();
    }

    /// <summary>Removes all that belongs to an account. Returns false after an error; then it is tried again
    /// later.</summary>
    /// <param name="address">The network address of the device that has left the account; empty for this
    /// process.</param>
    /// <param name="clearsLog">Whether the account's entries in the commit log are deleted too.</param>
    public async Task<bool> FinishAsync(string uid, string address, bool clearsLog)
    {
        _running.Add(uid);
        var lastProcessed = 0L;
        try
        {
            await cloud.CommitEachAsync(address, Parts());
            cloud.Commit(Finish);
            return true;
        }
        catch (Exception error) when (error is DbException or CloudException or InvalidOperationException)
        {
            Log.Warning($"[Cloud] The data of a deleted account will be removed completely later: {error.Message}");
            return false;
        }
        finally
        {
            _running.Remove(uid);
        }

        IEnumerable<Action> Parts()
        {
            foreach (var part in cloud.Database.PrepareToRemove(uid).Concat(cloud.Workflows.PrepareToRemove(uid)))
                yield return part;
            lastProcessed = cloud.Commits.LastProcessed;
            if (clearsLog)
            {
                foreach (var part in cloud.Commits.EraseUser(uid))
                    yield return part;
            }
        }

        bool Finish()
        {
            // Process all earlier commits first, so that the log may be cleared up to here.
            cloud.ReadCurrent(static () => true);
            cloud.Database.RemoveOwned(uid);
            cloud.Workflows.RemoveOwned(uid);
            accounts.Remove(uid);
            if (clearsLog)
                cloud.EraseHistory(uid, lastProcessed);
            return true;
        }
    }
}
