namespace Modules.Audio.Tuner;

/// What a page needs of a tuner.
public abstract class TunerLogicBase : StateBehaviour
{
    public enum StringSelection
    {
        /// Keeps the string that it is given.
        Manual,

        /// Takes the string that is nearest to what sounds.
        Automatic,
    }

    public EngineEventWithInt OnTargetStringChanged { get; } = new();
    public EngineEventWithInt OnTargetStringChangedManual { get; } = new();

    /// For a logic that lets its strings be chosen; ours is told which one is.
    public EngineEventWithInt OnTargetStringSelected { get; } = new();

    /// In semitones from the string's pitch.
    public EngineEventWithFloat OnTuneOffsetChanged { get; } = new();

    public EngineEventWithFloat OnInputLevelChanged { get; } = new();

    /// Whether the string is in tune.
    public EngineEventWithBool OnTuningStateChanged { get; } = new();

    /// For a logic that remembers all strings; here the page does.
    public EngineEventWithBool OnAllInTuneChanged { get; } = new();

    public SceneEvent OnTuningBegan { get; } = new();
    public SceneEvent OnTuningEnded { get; } = new();
    public EngineEventWithFloat OnPitchDetected { get; } = new();
    public EngineEventWithFloat OnPitchConfidenceChanged { get; } = new();

    /// For so many seconds nothing is heard after a string has come in tune.
    public abstract float InTuneFreezeDuration { get; set; }

    public abstract StringSelection StringSelectionMode { get; set; }

    /// -1 for none.
    public abstract int TargetString { get; set; }

    public abstract bool AudioInputActive { get; set; }

    public abstract void Enter();

    public abstract void SetPitchRange(int min, int max);
}
