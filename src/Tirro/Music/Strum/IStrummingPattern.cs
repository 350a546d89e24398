namespace Orvo.Music.Strum;

/// <param name="Dynamics">The gain of its sound.</param>
public sealed record Stroke(StrokeType Type, float Dynamics);

/// One round of a song's rhythm.
public interface IStrummingPattern
{
    IReadOnlyList<Stroke> Strokes { get; }

    /// In beats.
    int Duration { get; }

    string Title { get; }
}
