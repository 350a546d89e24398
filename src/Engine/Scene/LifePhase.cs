namespace Engine;

/// How far a component has come in its life.
internal enum LifePhase
{
    New,

    /// Inside its wake step. Whatever happens there, the enable step comes after it.
    Waking,

    Awake,

    /// Inside its last steps.
    Ending,

    Ended,
}
