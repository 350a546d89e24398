namespace Orvo.Music.Strum;

/// <summary>A strumming pattern, as it is read from the packaged definitions.</summary>
public sealed class StrummingPattern(IEnumerable<Stroke> strokes, int duration, string title) : IStrummingPattern
{
    public IReadOnlyList<Stroke> Strokes { get; } = [.. strokes];

    public int Duration => duration;

    public string Title => title;

    public override string ToString() => $"{title} : [{string.Join(", ", Strokes.Select(static s => s.Type))}]";
}
