namespace Tirro.UI;

/// <summary>The look of a finger's dot in a chord diagram.</summary>
public enum FingerState
{
    Hidden,
    Normal,

    /// <summary>Looks like <see cref="Normal"/> today.</summary>
    Highlighted,
    ChordColor,
}
