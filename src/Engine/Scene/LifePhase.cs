namespace Engine;

/// <summary>How far a component has come from its creation to its end.</summary>
internal enum LifePhase
{
    New,

    /// <summary>The wake step is running. The enable step waits for its end.</summary>
    Waking,

    Awake,

    /// <summary>The disable and destroy steps are running.</summary>
    Ending,

    Ended,
}
