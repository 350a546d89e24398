namespace Modules.Audio.Tuner;

/// The strings of the instrument that is being tuned.
public sealed record TunerInstrumentDefinition(
    string InstrumentName, IReadOnlyList<int> StringPitches, IReadOnlyList<string> StringLabels)
{
    /// What counts where no instrument has been chosen.
    private static readonly TunerInstrumentDefinition Guitar =
        new("Guitar", [64, 59, 55, 50, 45, 40], ["e", "B", "G", "D", "A", "E"]);

    /// The one that the whole application tunes.
    public static TunerInstrumentDefinition? Instance
    {
        get => Stage.Of<Chosen>().Instrument;
        set => Stage.Of<Chosen>().Instrument = value;
    }

    /// Of the open strings, as note numbers.
    public static IReadOnlyList<int> StringPitch => (Instance ?? Guitar).StringPitches;

    public static IReadOnlyList<string> StringLabel => (Instance ?? Guitar).StringLabels;

    public static int StringCount => StringPitch.Count;

    public void Activate() => Instance = this;

    private sealed class Chosen
    {
        public TunerInstrumentDefinition? Instrument { get; set; }
    }
}
