namespace Modules.Audio.Tuner;

/// <summary>Settings for a pitch detector, in hertz and decibels. Our own detector doesn't use them.</summary>
public sealed record DetectionSettings(
    float MaxFrequency = 400, float MinFrequency = 65, float TransientThreshold = 2, float PeakThreshold = -80,
    float DynamicRange = 20);

/// <summary>The strings of an instrument to tune. Static members describe the one that the tuner uses now.</summary>
public sealed record TunerInstrumentDefinition(
    string? Name, IReadOnlyList<int> StringPitches, IReadOnlyList<string> StringLabels)
{
    /// <summary>The instrument that is used until another one is set.</summary>
    private static readonly TunerInstrumentDefinition Guitar =
        new(null, [64, 59, 55, 50, 45, 40], ["e", "B", "G", "D", "A", "E"]);

    public DetectionSettings Detection { get; init; } = new();

    /// <summary>The instrument that the tuner uses now. Null means the default one.</summary>
    public static TunerInstrumentDefinition? Instance
    {
        get => Stage.GetState<State>().Instrument;
        set => Stage.GetState<State>().Instrument = value;
    }

    /// <summary>The notes of the open strings, as MIDI numbers.</summary>
    public static IReadOnlyList<int> StringPitch => Active.StringPitches;

    public static IReadOnlyList<string> StringLabel => Active.StringLabels;

    public static int StringCount => StringPitch.Count;

    public static float MaxFrequency => Active.Detection.MaxFrequency;

    public static float MinFrequency => Active.Detection.MinFrequency;

    public static float TransientThreshold => Active.Detection.TransientThreshold;

    public static float PeakThreshold => Active.Detection.PeakThreshold;

    public static float DynamicRange => Active.Detection.DynamicRange;

    public static string? InstrumentName => Active.Name;

    private static TunerInstrumentDefinition Active => Instance ?? Guitar;

    public void Activate() => Instance = this;

    private sealed class State
    {
        public TunerInstrumentDefinition? Instrument { get; set; }
    }
}
