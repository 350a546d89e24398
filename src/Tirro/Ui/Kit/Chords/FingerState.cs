namespace Tirro.UI;

public enum FingerState
{
    Hidden,
    Normal,
    Highlighted,
    ChordColor,
}
