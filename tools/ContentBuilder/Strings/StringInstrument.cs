using System.Collections.Concurrent;

namespace ContentBuilder.Strings;

/// <summary>Strings on a body. What is played is collected first, because a string that is struck again stops what it
/// sang before.</summary>
internal sealed class StringInstrument(Body body)
{
    private const double Stop = 0.006;

    /// <summary>No hand tunes four strings quite alike, and that is what makes a chord shimmer. In half
    /// tones.</summary>
    private static readonly double[] Off = [0.012, -0.016, 0.01, -0.006];

    /// <summary>Songs strike the same few notes in the same few ways again and again.</summary>
    private static readonly ConcurrentDictionary<(Body, Pluck), float[]> Known = new();

    private readonly List<(int String, double Second, Pluck Pluck)> _plucks = [];

    /// <summary>Strings are counted from the one nearest to the player's chin.</summary>
    public void Pluck(int @string, double second, in Pluck pluck) => _plucks.Add((@string, second, pluck));

    /// <summary>All strings in one movement of the hand; the notes are those of the strings in their order.</summary>
    public void Strum(IReadOnlyList<int> notes, double second, StrokeKind kind, double strength = 1, int seed = 0)
    {
        Random chance = new(seed * 104729 + notes.Sum() * 31 + (int)kind);
        for (var i = 0; i < notes.Count; i++)
        {
            var @string = kind == StrokeKind.Up ? notes.Count - 1 - i : i;
            Pluck(@string, second, Struck(notes[@string] + Off[@string], kind, i, strength, chance));
            // The hand gathers speed on its way.
            second += (kind == StrokeKind.Muted ? 0.004 : 0.0095 - 0.0015 * i) * (0.85 + 0.3 * chance.NextDouble());
        }
    }

    /// <summary>Everything that was played, as it leaves the instrument.</summary>
    public float[] Sound(double seconds)
    {
        var heard = Track.Silence(seconds);
        foreach (var plucks in _plucks.GroupBy(static p => p.String))
        {
            var inOrder = plucks.OrderBy(static p => p.Second).ToArray();
            for (var i = 0; i < inOrder.Length; i++)
            {
                var (_, second, pluck) = inOrder[i];
                var free = (i + 1 < inOrder.Length ? inOrder[i + 1].Second : seconds) - second + Stop;
                var whole = Known.GetOrAdd((body, pluck with { Strength = 1 }),
                    static key => key.Item1.Sound(NylonString.Play(key.Item2)));
                heard.AddStopped(whole.AsSpan(0, Math.Min(whole.Length, (int)(free * Track.Rate))), second,
                    pluck.Strength, Stop);
            }
        }

        return heard;
    }

    private static Pluck Struck(double note, StrokeKind kind, int order, double strength, Random chance)
    {
        Pluck pluck = new(note)
        {
            Strength = strength * (0.85 + 0.3 * chance.NextDouble()), Position = 0.28, Seed = chance.Next(4),
            Seconds = 3,
        };
        return kind switch
        {
            // The nail goes down, the soft tip comes back and hardly reaches the last string.
            StrokeKind.Down => pluck with { Brightness = 3800, Scrape = 0.1 },
            StrokeKind.Up => pluck with
            {
                Brightness = 3000,
                Scrape = 0.07,
                Strength = pluck.Strength * (0.85 - 0.15 * order),
            },
            _ => pluck with { Brightness = 3600, Damping = 20, Scrape = 0.4, Seconds = 0.4 },
        };
    }
}
