using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Stores the celebrations that wait to be shown, so that a learner who closes the program sees them at the
/// next start. Each is a line with its kind and the data to build its popup.</summary>
internal static class PendingCelebrations
{
    private static ApplicationPersistentValue<string> Stored => new("Tirro.Learning.Untold", "");

    private static string[] All
    {
        get => Stored.Value.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        set => Stored.Value = string.Join('\n', value);
    }

    /// <summary>Stores a celebration until its popup is shown. Returns a function that builds the popup.</summary>
    public static Func<SceneObject> Add(string kind, string data, Func<SceneObject> popup)
    {
        var line = $"{kind} {data}";
        All = [.. All, line];
        return () =>
        {
            try
            {
                return popup().With(new RunAtStart(RemoveEntry));
            }
            catch
            {
                // Otherwise it would fail again at each start.
                RemoveEntry();
                throw;
            }
        };

        void RemoveEntry() => All = [.. All.Where(other => other != line)];
    }

    /// <summary>Removes and returns the stored celebrations of a kind. The caller has to show them.</summary>
    public static IReadOnlyList<string> RemoveAll(string kind)
    {
        var byKind = All.ToLookup(line => line.StartsWith(kind + " ", StringComparison.Ordinal));
        All = [.. byKind[false]];
        return [.. byKind[true].Select(line => line[(kind.Length + 1)..])];
    }

    /// <summary>Drops all. Called when another learner comes.</summary>
    public static void Clear() => All = [];
}
