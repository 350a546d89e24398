namespace Tirro.PlayAlong;

/// <summary>What a chord marker shows. The next chord is a normal one.</summary>
internal enum ChordState
{
    Disabled,
    Normal,
    Active,
    Completed,
}
