using Modules.Audio.Tuner;
using Modules.Init;
using Orvo.Music.Instrument;
using Orvo.Remoting.Storage;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

using Orvo.Core;

/// <summary>The chord to hold while the other hand strums: where the fingers go on the learner's own instrument, and
/// its name.</summary>
internal sealed class HeldChord : LifecycleBehaviour
{
    public const float Width = 194, Height = 125;

    private readonly TirroFretboard _fretboard = Fretboards.Build(FretboardMeasures.Next);
    private readonly ChordBall _ball = ChordBalls.Build(Place.At(124, 14, 64, 64));
    private readonly ChordBall _next = ChordBalls.Build(Place.At(158, 92, 30, 30));
    private readonly SceneObject _nextPart;

    public HeldChord(RectNode place)
    {
        _nextPart = new("Next chord", active: false)
        {
            RectNode.Fill(), Parts.Text("Next", "Overline", Place.At(120, 99, 36, 16), "text-secondary"), _next,
        };
        _ = new SceneObject("Chord to hold")
        {
            place, this,
            new SceneObject("Design")
            {
                Place.Middle(Width, Height), new FillScaled(),
                new SceneObject("Diagram") { Place.Left(0, 104, Height), _fretboard }, _ball, _nextPart,
            },
        };
    }

    /// <summary>A chord that the instrument's table lacks has a name, and no diagram.</summary>
    public string Chord
    {
        get;
        set
        {
            if (field == value)
                return;
            _ball.Chord = field = value;
            Draw();
        }
    } = "";

    /// <summary>None while the same one stays.</summary>
    public string? Next
    {
        set
        {
            _nextPart.Active = value is not null;
            if (value is not null && _next.Chord != value)
                _next.Chord = value;
        }
    }

    /// <summary>The place of a chord in a row that goes round. What comes next is the first one that needs other
    /// fingers.</summary>
    public void Show(IReadOnlyList<string> round, int place)
    {
        Chord = round[place];
        Next = round.Skip(place + 1).Concat(round).FirstOrDefault(chord => chord != Chord);
    }

    protected override void StartStep()
    {
        base.StartStep();
        Begin().LogErrors();
    }

    private async Task Begin()
    {
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(HeldChord));
        if (Exists)
            SubscribeUntilDestroy(
                CoreModelLocator.CoreModel.CursorInstrumentDefinitionData(),
                instrument => Follow(configuration, instrument.UkuleleTuning).LogErrors());
    }

    private async Task Follow(IContentConfiguration configuration, TuningType tuning)
    {
        if (await configuration.ReadChosenChords(tuning) is not { } chords || !Exists)
            return;
        _fretboard.SetChord(null, false);
        _fretboard.FretboardFingering = chords;
        Draw();
    }

    private void Draw() => _fretboard.SetChord(
        _fretboard.FretboardFingering is IStringInstrumentDefinition table && table.Chords.Contains(Chord)
            ? Chord : null, true);
}
