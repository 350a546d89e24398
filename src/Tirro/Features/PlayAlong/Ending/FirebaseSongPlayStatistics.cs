using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.Songs;

namespace Tirro.PlayAlong;

/// <summary>Counts in the database how often each song is played.</summary>
internal sealed class FirebaseSongPlayStatistics : SongPlayStatisticsBehaviour
{
    private const string DatabasePath = "song_stats";

    /// <summary>The name of the learner's tuning in lower case, since each tuning has its own counters.</summary>
    private static string Category =>
        $"{CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning}".ToLowerInvariant();

    public override async Task CountSongPlay(string songId)
    {
        var category = Category;
        // A guest has no account until there is a network, and only users may write.
        var user = await ServiceManager.DependOn<IAuthenticatedUser>(typeof(FirebaseSongPlayStatistics));
        await user.WaitFor(static user => user is not null);
        var counters = await GetCounters(category);
        await counters.Child(songId).RunTransaction(static value => TransactionResult.Success(AddOne(value)));
    }

    /// <summary>Reads how popular each song is. Searches don't need it, since they read a published list.</summary>
    public override async Task<IReadOnlyDictionary<string, double>> GetWeights()
    {
        var counters = await (await GetCounters(Category)).GetValueAsync();
        return counters.Children.ToDictionary(
            static song => song.Key!, static song => Convert.ToDouble(song.Child("weight").Value ?? 0d));
    }

    private static async Task<DatabaseReference> GetCounters(string category)
    {
        var configuration = await ServiceManager.DependOn<IFirebaseConfiguration>(typeof(FirebaseSongPlayStatistics));
        var cloud = await ServiceManager.DependOn<Cloud>(typeof(FirebaseSongPlayStatistics));
        return cloud.Database.Root.Child($"{configuration.SchemaVersion}/{DatabasePath}/{category}");
    }

    /// <summary>Adds one to the count and the weight of a song. The server accepts no other change.</summary>
    private static Dictionary<string, object?> AddOne(object? counter)
    {
        var previous = counter as IReadOnlyDictionary<string, object>;
        return new()
        {
            ["count"] = Convert.ToInt64(previous?.GetValueOrDefault("count") ?? 0L) + 1,
            ["weight"] = Convert.ToDouble(previous?.GetValueOrDefault("weight") ?? 0d) + 1,
        };
    }
}
