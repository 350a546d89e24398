namespace Modules.Audio.Tuner;

/// <summary>What a page needs of a tuner.</summary>
public abstract class TunerLogicBase : StateBehaviour
{
    public enum StringSelection
    {
        /// <summary>Keeps the string that it is given.</summary>
        Manual,

        /// <summary>Takes the string that is nearest to what sounds.</summary>
        Automatic,
    }

    public EngineEventWithInt OnTargetStringChanged { get; } = new();
    public EngineEventWithInt OnTargetStringChangedManual { get; } = new();

    /// <summary>For a logic that lets its strings be chosen; ours is told which one is.</summary>
    public EngineEventWithInt OnTargetStringSelected { get; } = new();

    /// <summary>In semitones from the string's pitch.</summary>
    public EngineEventWithFloat OnTuneOffsetChanged { get; } = new();

    public EngineEventWithFloat OnInputLevelChanged { get; } = new();

    /// <summary>Whether the string is in tune.</summary>
    public EngineEventWithBool OnTuningStateChanged { get; } = new();

    /// <summary>For a logic that remembers all strings; here the page does.</summary>
    public EngineEventWithBool OnAllInTuneChanged { get; } = new();

    public SceneEvent OnTuningBegan { get; } = new();
    public SceneEvent OnTuningEnded { get; } = new();
    public EngineEventWithFloat OnPitchDetected { get; } = new();
    public EngineEventWithFloat OnPitchConfidenceChanged { get; } = new();

    /// <summary>For so many seconds nothing is heard after a string has come in tune.</summary>
    public abstract float InTuneFreezeDuration { get; set; }

    public abstract StringSelection StringSelectionMode { get; set; }

    /// <summary>-1 for none.</summary>
    public abstract int TargetString { get; set; }

    public abstract bool AudioInputActive { get; set; }

    public abstract void Enter();

    public abstract void SetPitchRange(int min, int max);
}
