namespace Tirro.PlayAlong;

/// What a chord marker shows. The next chord is a normal one.
internal enum ChordState
{
    Disabled,
    Normal,
    Active,
    Completed,
}
