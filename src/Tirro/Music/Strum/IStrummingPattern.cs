namespace Orvo.Music.Strum;

/// One round of a song's rhythm.
public interface IStrummingPattern
{
    IReadOnlyList<Stroke> Strokes { get; }

    /// In beats.
    int Duration { get; }

    string Title { get; }
}
