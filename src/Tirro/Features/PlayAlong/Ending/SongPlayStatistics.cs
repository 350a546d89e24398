/*
 * Adds one play of a song to its running count in the cloud database, kept by schema version,
 * category and song id, inside a transaction so that plays counted at the same moment don't
 * overwrite each other.
 */
using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Tirro.PlayAlong;

/// Counts in the cloud how often each song is played, by kind of learner.
internal static class SongPlayStatistics
{
    private const string DatabasePath = "song_stats";

    public static async Task CountSongPlay(string songId, string category)
    {
        var configuration = await ServiceManager.DependOn<IFirebaseConfiguration>(typeof(SongPlayStatistics));
        var cloud = await ServiceManager.DependOn<Cloud>(typeof(SongPlayStatistics));
        await cloud.Database.Root.Child($"{configuration.SchemaVersion}/{DatabasePath}/{category}").Child(songId)
            .RunTransaction(static value => TransactionResult.Success(AddOne(value)));
    }

    private static Dictionary<string, object?> AddOne(object? counted)
    {
        // Without an earlier entry both numbers start from 0, so the first play stores 1 for each.
        var before = counted as IReadOnlyDictionary<string, object>;
        return new()
        {
            ["count"] = Convert.ToInt64(before?.GetValueOrDefault("count") ?? 0L) + 1,
            ["weight"] = Convert.ToDouble(before?.GetValueOrDefault("weight") ?? 0d) + 1,
        };
    }
}
