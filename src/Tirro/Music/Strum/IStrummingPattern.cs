namespace Orvo.Music.Strum;

/// <summary>One stroke of a strumming pattern, or a pause.</summary>
/// <param name="Dynamics">The volume, from 0 to 1.</param>
public sealed record Stroke(StrokeType Type, float Dynamics);

/// <summary>A strumming pattern, which is repeated during a song.</summary>
public interface IStrummingPattern
{
    IReadOnlyList<Stroke> Strokes { get; }

    /// <summary>The length in beats.</summary>
    int Duration { get; }

    string Title { get; }
}
