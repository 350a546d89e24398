namespace Modules.Audio.Tuner;

/// <summary>The base of tuners, as pages see them: selects the string to tune, and raises events about its
/// pitch.</summary>
public abstract class TunerLogicBase : StateBehaviour
{
    /// <summary>How the string to tune is selected.</summary>
    public enum StringSelection
    {
        /// <summary>The page selects the string.</summary>
        Manual,

        /// <summary>The string nearest to the sound is selected.</summary>
        Automatic,
    }

    /// <summary>Raised with the index of the string to tune, or -1, however it was selected.</summary>
    public EngineEventWithInt OnTargetStringChanged { get; } = new();

    /// <summary>Raised in addition if the page has selected the string.</summary>
    public EngineEventWithInt OnTargetStringChangedManual { get; } = new();

    /// <summary>Raised with how far the sound is above the string's pitch, in semitones; negative if it is
    /// below.</summary>
    public EngineEventWithFloat OnTuneOffsetChanged { get; } = new();

    /// <summary>Raised with the loudness of the sound, from 0 to 1.</summary>
    public EngineEventWithFloat OnInputLevelChanged { get; } = new();

    /// <summary>Raised with whether the string is in tune.</summary>
    public EngineEventWithBool OnTuningStateChanged { get; } = new();

    public SceneEvent OnTuningBegan { get; } = new();
    public SceneEvent OnTuningEnded { get; } = new();

    /// <summary>Raised with a pitch, as a MIDI number with a fraction.</summary>
    public EngineEventWithFloat OnPitchDetected { get; } = new();

    /// <summary>Raised with how clearly a tone stands out from other sounds, from 0 to 1.</summary>
    public EngineEventWithFloat OnPitchConfidenceChanged { get; } = new();

    /// <summary>The seconds for which readings are ignored after a string is in tune.</summary>
    public abstract float InTuneFreezeDuration { get; set; }

    public abstract StringSelection StringSelectionMode { get; set; }

    /// <summary>The index of the string to tune; -1 if there is none.</summary>
    public abstract int TargetString { get; set; }

    /// <summary>Whether the tuner listens to the microphone.</summary>
    public abstract bool AudioInputActive { get; set; }

    /// <summary>Called when the tuner's page is opened.</summary>
    public abstract void Enter();

    /// <summary>Sets the lowest and the highest note that are detected, as MIDI numbers.</summary>
    public abstract void SetPitchRange(int min, int max);
}
