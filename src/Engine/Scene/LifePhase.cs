namespace Engine;

/// <summary>How far a component has come in its life.</summary>
internal enum LifePhase
{
    New,

    /// <summary>Inside its wake step. Whatever happens there, the enable step comes after it.</summary>
    Waking,

    Awake,

    /// <summary>Inside its last steps.</summary>
    Ending,

    Ended,
}
