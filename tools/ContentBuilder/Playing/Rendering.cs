using System.Globalization;
using ContentBuilder.Songs;

namespace ContentBuilder.Playing;

/// <summary>One recording of a song: who plays, and how fast against the song's own tempo.</summary>
internal sealed record Rendering(string Type, double Speed)
{
    /// <summary>Seconds before the first bar, so that a player can begin a little early.</summary>
    public const double Margin = 0.25;

    /// <summary>The first one is what a new learner hears.</summary>
    public static Rendering[] All { get; } =
    [
        .. from type in new[] { "BandFull", "BandNoVocals", "PracticeFull" }
           from speed in new[] { 1, 0.85, 0.7 }
           select new Rendering(type, speed),
    ];

    public string Path(Score score) =>
        string.Create(CultureInfo.InvariantCulture, $"songs/{score.Id}/{Type}-{Speed * 100:0}.ogg");
}
