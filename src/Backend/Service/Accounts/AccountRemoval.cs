using System.Data.Common;

namespace Backend;

/// <summary>Removes the database nodes of accounts that were deleted or abandoned. It works in small batches, so that
/// the cloud can answer other calls in between, and continues after an error or a restart.</summary>
internal sealed class AccountRemoval(CloudCore cloud, AccountStore accounts)
{
    /// <summary>How many interrupted removals are continued at once.</summary>
    private const int MaxContinued = 10;

    private readonly HashSet<string> _running = [];

    /// <summary>Continues removals that this or another server has begun and not finished, as a step of
    /// <see cref="Cleanup"/>.</summary>
    public bool Continue()
    {
        foreach (var uid in accounts.FindClosed(_running.Count + MaxContinued).Except(_running).ToList())
            FinishAsync(uid, "", clearsLog: true).LogErrors();
        return false;
    }

    /// <summary>Removes all that belongs to an account. Returns false after an error; then it is tried again
    /// later.</summary>
    /// <param name="address">The network address of the device that has left the account; empty for this
    /// process.</param>
    /// <param name="clearsLog">Whether the account's entries in the commit log are deleted too.</param>
    public async Task<bool> FinishAsync(string uid, string address, bool clearsLog)
    {
        _running.Add(uid);
        var lastSearched = 0L;
        try
        {
            await cloud.Dispatcher.CommitEachAsync(address, Parts());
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
            foreach (var part in cloud.Database.RemoveOwned(uid).Concat(cloud.Workflows.RemoveOwned(uid)))
                yield return part;
            var hasMore = true;
            while (hasMore)
                yield return () => hasMore = cloud.Scheduler.RemoveTasksOf(uid);
            for (hasMore = cloud.Revisions is not null; hasMore;)
                yield return () => hasMore = cloud.Revisions!.DeleteBatch(uid);
            if (clearsLog)
            {
                foreach (var part in cloud.Commits.EraseUser(uid))
                    yield return part;
            }

            lastSearched = cloud.Commits.LastProcessed;
        }

        bool Finish()
        {
            // Process all earlier commits first, so that the log may be cleared up to here.
            cloud.ReadCurrent(static () => true);
            accounts.Remove(uid);
            if (clearsLog)
                cloud.EraseHistory(uid, lastSearched);
            return true;
        }
    }
}
