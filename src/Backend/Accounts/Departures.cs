using System.Data.Common;

namespace Backend;

/// <summary>Takes away what belonged to accounts that nobody can open any more. Years of progress go piece by piece,
/// for others would have to wait for all of it. Where a full disk or the end of the process comes in between, it goes
/// on later.</summary>
internal sealed class Departures(CloudCore cloud, AccountStore accounts)
{
    /// <summary>Milliseconds.</summary>
    private const int Pause = 60_000;

    private readonly HashSet<string> _underWay = [];
    private long _next;

    /// <summary>Those that have waited for it, here or at another server.</summary>
    public void GoOn()
    {
        var now = Environment.TickCount64;
        if (now < _next)
            return;
        _next = now + Pause;
        foreach (var uid in accounts.Left().Except(_underWay).ToList())
            FinishAsync(uid, "", isForgotten: true).LogErrors();
    }

    /// <summary>Whoever has left is gone already, so this doesn't fail.</summary>
    /// <param name="place">Where they were.</param>
    /// <param name="isForgotten">Nor does the log tell of them any more.</param>
    public async Task<bool> FinishAsync(string uid, string place, bool isForgotten)
    {
        _underWay.Add(uid);
        var seen = 0L;
        try
        {
            await cloud.CommitEachAsync(place, Parts());
            cloud.Commit(Finish);
            return true;
        }
        catch (Exception error) when (error is DbException or CloudException or InvalidOperationException)
        {
            Log.Warning($"[Cloud] Not all that belonged to a deleted account is gone yet: {error.Message}");
            return false;
        }
        finally
        {
            _underWay.Remove(uid);
        }

        IEnumerable<Action> Parts()
        {
            foreach (var part in cloud.Database.PrepareToRemove(uid).Concat(cloud.Workflows.PrepareToRemove(uid)))
                yield return part;
            seen = cloud.Commits.Seen;
            if (isForgotten)
                foreach (var part in cloud.Commits.Forget(uid))
                    yield return part;
        }

        bool Finish()
        {
            // Only what is done here is left for others to hear.
            cloud.CatchUp(static () => true);
            cloud.Database.RemoveOwned(uid);
            cloud.Workflows.RemoveOwned(uid);
            accounts.Remove(uid);
            if (isForgotten)
                cloud.Forget(uid, seen);
            return true;
        }
    }
}
