namespace Orvo.Music.Strum;

/// <param name="Dynamics">The volume of the stroke.</param>
public sealed record Stroke(StrokeType Type, float Dynamics);

/// <summary>A strumming pattern, which is repeated during a song.</summary>
public interface IStrummingPattern
{
    IReadOnlyList<Stroke> Strokes { get; }

    /// <summary>The length in beats.</summary>
    int Duration { get; }

    string Title { get; }
}
