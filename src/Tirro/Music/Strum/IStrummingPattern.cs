namespace Orvo.Music.Strum;

/// <param name="Dynamics">The gain of its sound.</param>
public sealed record Stroke(StrokeType Type, float Dynamics);

/// <summary>One round of a song's rhythm.</summary>
public interface IStrummingPattern
{
    IReadOnlyList<Stroke> Strokes { get; }

    /// <summary>In beats.</summary>
    int Duration { get; }

    string Title { get; }
}
