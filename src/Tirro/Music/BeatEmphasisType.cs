namespace Orvo.Music;

/// <summary>
/// Grades the stress on a beat in rising order, with Weak as the default.
/// </summary>
public enum BeatEmphasisType
{
    Weak,
    Accented,
    Strong,
}
