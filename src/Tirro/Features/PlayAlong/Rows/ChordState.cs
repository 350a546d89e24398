namespace Tirro.PlayAlong;

/// <summary>The state of a chord's marker above a bar.</summary>
internal enum ChordState
{
    /// <summary>Neither the current nor the next chord.</summary>
    Disabled,

    /// <summary>The next chord.</summary>
    Normal,

    /// <summary>The current chord.</summary>
    Active,

    /// <summary>The current chord, once it was heard.</summary>
    Completed,
}
