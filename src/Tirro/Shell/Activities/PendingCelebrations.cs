using Orvo.Core.Persistence;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Celebrations that wait for their turn. Whoever closes the program before sees them at the next start. Kept
/// as lines: the kind, and what has to be known to tell of it.</summary>
internal static class PendingCelebrations
{
    private static ApplicationPersistentValue<string> Stored => new("Tirro.Learning.Untold", "");

    private static string[] All
    {
        get => Stored.Value.Split('\n', StringSplitOptions.RemoveEmptyEntries);
        set => Stored.Value = string.Join('\n', value);
    }

    /// <summary>Until the popup stands before the learner.</summary>
    public static Func<SceneObject> Add(string kind, string news, Func<SceneObject> popup)
    {
        var line = $"{kind} {news}";
        All = [.. All, line];
        return () =>
        {
            try
            {
                return popup().With(new RunAtStart(Forget));
            }
            catch
            {
                // It would fail at each start.
                Forget();
                throw;
            }
        };

        void Forget() => All = [.. All.Where(other => other != line)];
    }

    /// <summary>What the last run has left of a kind. It is for the caller to tell now.</summary>
    public static IReadOnlyList<string> RemoveAll(string kind)
    {
        var left = All.ToLookup(line => line.StartsWith(kind + " ", StringComparison.Ordinal));
        All = [.. left[false]];
        return [.. left[true].Select(line => line[(kind.Length + 1)..])];
    }

    /// <summary>The next learner has earned nothing of it.</summary>
    public static void Clear() => All = [];
}
