namespace Tirro.PlayAlong;

/// <summary>How a chord's marker looks. The next chord is `Normal`.</summary>
internal enum ChordState
{
    Disabled,
    Normal,
    Active,
    Completed,
}
