using Modules.Audio.Chords;

namespace Spare;

/// <summary>Shows how a chord is recognised: a bar for each note, and two bars that are full when the chord is
/// accepted.</summary>
public sealed class ChordAnalysisDisplay : Behaviour
{
    private static readonly Colour ExpectedNoteColour = new(1, 0.92156863f, 0.015686275f);
    private static readonly Colour OtherNoteColour = new(0, 0, 1);

    private readonly List<Graphic> _pitchClassBars = [];

    public required ChordAcceptanceEvaluator Evaluator { get; init; }

    public required SceneObject DebugBarsView { get; init; }

    /// <summary>The template of a bar, with the height of the strongest note.</summary>
    public required Template<Graphic> AnalyzerBar { get; init; }

    /// <summary>The bar for the energy of the expected notes, relative to all others.</summary>
    public required RectNode ChordFill { get; init; }

    /// <summary>The bar for the energy of the weakest expected note.</summary>
    public required RectNode NoteFill { get; init; }

    protected override void StartStep()
    {
        for (var note = Evaluator.LowNoteLimit; note < Evaluator.HighNoteLimit; note++)
            _pitchClassBars.Add(AnalyzerBar.Make(DebugBarsView));
    }

    protected override void UpdateStep()
    {
        var lowest = float.MaxValue;
        var highest = 0f;
        for (var i = 0; i < _pitchClassBars.Count; i++)
        {
            var energy = Evaluator.GetEnergy(Evaluator.LowNoteLimit + i);
            lowest = Math.Min(lowest, energy);
            highest = Math.Max(highest, energy);
        }

        for (var i = 0; i < _pitchClassBars.Count; i++)
        {
            var note = Evaluator.LowNoteLimit + i;
            var height = highest > lowest ? (Evaluator.GetEnergy(note) - lowest) / (highest - lowest) : 0;
            _pitchClassBars[i].Rect.Scale = new(1, height);
            _pitchClassBars[i].Colour = Evaluator.IsInChord(note) ? ExpectedNoteColour : OtherNoteColour;
        }

        var (chord, weakest) = Evaluator.Ratios;
        ChordFill.AnchorMax = new(Math.Min(1, chord / Evaluator.RequiredChordPecentage), 1);
        NoteFill.AnchorMax = new(Math.Min(1, weakest / Evaluator.RequiredWeakestNoteRatio), 1);
    }
}
