namespace Tirro.UI;

/// <summary>The look of a finger's dot in a chord diagram.</summary>
public enum FingerState
{
    Hidden,
    Normal,

    /// <summary>The finger that <see cref="TirroFretboard.HighlightedFingerIndex"/> names. It looks like <see
    /// cref="Normal"/>.</summary>
    Highlighted,
    ChordColor,
}
