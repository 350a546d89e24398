namespace Tirro.Practice;

/// What there is to see of a chord being played. Without a video it is shown as a diagram.
public readonly record struct ChordInfo(string? ChordName, string? VideoUrl = null, Sprite? Image = null);
