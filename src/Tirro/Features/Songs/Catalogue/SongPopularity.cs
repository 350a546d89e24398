using System.Globalization;
using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Tirro.Songs;

/// <summary>Loads from the database how popular each song is among all learners. It is published as one text, with a
/// record for each song that ends with its weight.</summary>
internal static class SongPopularity
{
    public static readonly IReadOnlyDictionary<string, float> None = new Dictionary<string, float>();

    /// <summary>Weights are multiplied by this and rounded, so differences under a tenth are ignored.</summary>
    private const float Precision = 10;

    /// <summary>Loads the popularity by song. If that fails, the result is empty.</summary>
    /// <param name="path">The path in the database, below the version of its schema.</param>
    /// <param name="strength">The value of the most popular song. All others are between 0 and this.</param>
    public static async Task<IReadOnlyDictionary<string, float>> Load(string path, float strength)
    {
        try
        {
            var services = ServiceManager.ResolveFor<SongSearchDynamicContent>();
            var configuration = await services.Service<IFirebaseConfiguration>();
            var cloud = await services.Service<Cloud>();
            var published = await cloud.Database.Root.Child($"{configuration.SchemaVersion}/{path}").GetValueAsync();
            return published.Exists ? Parse($"{published.Child("freq").Value}", strength) : None;
        }
        catch (Exception error)
        {
            Log.Error(error);
            return None;
        }
    }

    /// <summary>Reads the published text. If that is damaged, the result is empty.</summary>
    public static IReadOnlyDictionary<string, float> Parse(string text, float strength)
    {
        try
        {
            var weights = text.Split(':').Skip(1).Select(static record => record.Split(',')).ToDictionary(
                static fields => fields[0],
                static fields => MathF.Round(
                    float.Parse(fields[^1], NumberStyles.Float, CultureInfo.InvariantCulture) * Precision));
            var max = weights.Values.Max();
            return max > 0 ? weights.ToDictionary(static w => w.Key, w => strength * w.Value / max) : None;
        }
        catch (Exception error)
        {
            Log.Error($"Could not load song popularity bias due to {error}");
            return None;
        }
    }
}
