using Modules.Audio.Tuner;

namespace Modules.Audio;

/// <summary>Shows the strength of each note as a row of bars.</summary>
public sealed class TunerVisualizer : Behaviour
{
    private const int Notes = 128;

    private readonly RectNode?[] _bars = new RectNode?[Notes];
    private readonly float[] _energies = new float[Notes];

    public NativeTuner? Tuner { get; init; }

    /// <summary>The lowest note, as a MIDI number.</summary>
    public int LowNote { get; init; } = 36;

    /// <summary>The highest note, as a MIDI number.</summary>
    public int HighNote { get; init; } = 84;

    public SceneObject? BarGraph { get; init; }

    /// <summary>The template of a bar, with the height of the strongest note.</summary>
    public required Template<RectNode> BarPrefab { get; init; }

    protected override void StartStep()
    {
        if (BarGraph is null || Tuner is null)
            return;
        for (var note = LowNote; note <= HighNote; note++)
        {
            _bars[note] = BarPrefab.Make(BarGraph);
            _bars[note]?.Object.Active = true;
        }

        Tuner.Output.Subscribe(UpdateBars, ObservableSubscription.Hot);
    }

    protected override void DestroyStep() => Tuner?.Output.Unsubscribe(UpdateBars);

    private void UpdateBars(TunerDataPoint point)
    {
        for (var note = LowNote; note < HighNote; note++)
            _energies[note] = Tuner?.GetBinEnergy(note) ?? 0;
        var largest = Math.Max(_energies.Max(), float.Epsilon);
        for (var note = LowNote; note <= HighNote; note++)
            _bars[note]?.Scale = new(1, _energies[note] / largest);
    }
}
