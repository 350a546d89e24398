using Orvo.Music.Instrument;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A chord to strum, and a metronome that one can see.</summary>
internal sealed class TempoTrainerCard
{
    public const float Height = 150;

    private readonly TirroFretboard _fretboard = Fretboards.Build(FretboardMeasures.Next);
    private readonly ChordBall _chordBall = ChordBalls.Build(Place.Left(150, 64, 64));
    private string _chord = "C";

    public TempoTrainerCard()
    {
        var metronome = TempoTrainerMetronome.Build(Place.Right(24, 90, 90), out var swinging);
        Metronome = swinging;
        Object = Cards.Card("Trainer", Place.Middle(372, Height)).With(
            new SceneObject("Diagram") { Place.Left(20, 104, 125), _fretboard }, _chordBall.Object, metronome);
    }

    public SceneObject Object { get; }

    public TempoTrainerMetronome Metronome { get; }

    public string Chord
    {
        set
        {
            _chordBall.Chord = _chord = value;
            Draw();
        }
    }

    public void Show(IStringInstrumentDefinition table)
    {
        _fretboard.SetChord(null, false);
        _fretboard.FretboardFingering = table;
        Draw();
    }

    private void Draw()
    {
        if (_fretboard.FretboardFingering is IStringInstrumentDefinition table && table.Chords.Contains(_chord))
            _fretboard.SetChord(_chord, true);
    }
}
