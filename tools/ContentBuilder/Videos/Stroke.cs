using ContentBuilder.Playing;
using ContentBuilder.Strings;

namespace ContentBuilder.Videos;

/// <summary>A movement of the strumming hand, up or down. Its sign is one of the constants.</summary>
internal readonly record struct Stroke(char Sign, double Strength)
{
    public const char Down = 'd', Up = 'u', Chuck = 'x', Miss = '.';

    public bool IsHeard => Sign != Miss;

    /// <summary>The sign, as a capital letter if the stroke is loud.</summary>
    public char Letter => Strength > 0.8 ? char.ToUpperInvariant(Sign) : Sign;

    public StrokeKind Kind => Sign switch
    {
        Down => StrokeKind.Down,
        Up => StrokeKind.Up,
        _ => StrokeKind.Muted,
    };

    /// <summary>Reads a cue such as "d", or "d!" for a loud stroke. Returns null if the cue is no stroke.</summary>
    public static Stroke? Read(string cue) =>
        cue.Length <= 2 && cue[0] is Down or Up or Chuck or Miss ? new(cue[0], cue.EndsWith('!') ? 1.1 : 0.7) : null;

    public static Stroke[] Of(Pattern pattern) =>
    [
        .. pattern.Strokes.Select(static stroke => stroke is var (kind, strength)
            ? new Stroke(kind switch { StrokeKind.Down => Down, StrokeKind.Up => Up, _ => Chuck }, strength)
            : new(Miss, 0)),
    ];
}
