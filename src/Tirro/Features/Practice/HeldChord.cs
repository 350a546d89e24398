using Modules.Init;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Shows the chord that the learner holds while strumming, with its diagram, and the next chord.</summary>
internal sealed class HeldChord : LifecycleBehaviour
{
    /// <summary>The size of the version from <see cref="BuildFlat"/>.</summary>
    public const float FlatWidth = 194;
    public const float FlatHeight = 125;

    private const float SmallBallSize = 30;

    /// <summary>How far the chord on a card is lowered to its middle while no next chord stands below it.</summary>
    private const float DropWithoutNext = 26;

    private readonly TirroFretboard _fretboard;
    private readonly ChordBall _ball;
    private readonly ChordBall _nextBall = ChordBalls.Build(Anchored.Middle(SmallBallSize, SmallBallSize));
    private readonly TextLabel? _name;
    private readonly SceneObject _nextChord;
    private RectNode? _chordOnCard;

    private HeldChord(TirroFretboard fretboard, ChordBall ball, RectNode nextRect, TextLabel? name)
    {
        _fretboard = fretboard;
        _ball = ball;
        _name = name;
        var caption = Parts.Label("Next", "Overline", "text-secondary", HorizontalAlignment.Right);
        caption.Wrap = false;
        caption.MinSize = 7;
        _nextChord = new("Next chord", active: false)
        {
            nextRect, new HorizontalGroup { Alignment = new(0.5f), Spacing = 6, ControlSize = (false, false) },
            new SceneObject("Next")
            {
                Anchored.Middle(36, 16), caption,
            }, _nextBall,
        };
    }

    /// <summary>Builds a small version, with the diagram beside the name.</summary>
    public static HeldChord BuildFlat(RectNode rect)
    {
        var fretboard = Fretboards.Build(FretboardMeasures.Next);
        var ball = ChordBalls.Build(Anchored.Middle(64, 64));
        HeldChord held = new(fretboard, ball, Anchored.Middle(80, SmallBallSize), null);
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Chord to hold")
        {
            rect, held, new SceneObject("Scaled content")
            {
                Anchored.Middle(FlatWidth, FlatHeight), new FillScaled(),
                new SceneObject("Diagram") { Anchored.Left(0, 104, FlatHeight), fretboard },
                new SceneObject("Chord name")
                {
                    Anchored.Right(0, 80, 104), new VerticalGroup
                    {
                        Alignment = new(0.5f), Spacing = 8, ControlSize = (false, false),
                    }, ball, held._nextChord,
                },
            },
        };
        return held;
    }

    /// <summary>Builds a version for a card, with the diagram below the name.</summary>
    public static HeldChord BuildTall()
    {
        const float ballSize = 68;
        var fretboard = Fretboards.Build(new(33, 36));
        var ball = ChordBalls.Build(Anchored.Middle(ballSize, ballSize));
        var name = Parts.Label("", "Title 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        name.Wrap = false;
        name.MinSize = ChordPracticeItems.LongNameSize;
        HeldChord held = new(fretboard, ball, Anchored.Bottom(SmallBallSize, 20), name);
        held._chordOnCard = RectNode.Fill();
        held._chordOnCard.Position = new(0, -DropWithoutNext);
        _ = new SceneObject("Chord to hold")
        {
            RectNode.Fill(), held, new SceneObject("Chord")
            {
                held._chordOnCard, new SceneObject("Ball") { Anchored.Top(ballSize, 20), ball },
                new SceneObject("Chord name") { Anchored.Top(24, 101, 8), name },
                new SceneObject("Diagram") { Anchored.Top(172, 138), fretboard },
            }, held._nextChord,
        };
        return held;
    }

    /// <summary>Raised with the instrument's chords, also when the tuning changes.</summary>
    public event Action<IStringInstrumentDefinition>? InstrumentChanged;

    /// <summary>The chord's name. Its diagram stays empty if the instrument lacks it.</summary>
    public string Chord
    {
        get;
        set
        {
            if (field == value)
                return;
            _ball.Chord = field = value;
            _name?.Text = ChordNames.GetSpokenName(value);
            Draw();
        }
    } = "";

    /// <summary>The next chord; null hides it.</summary>
    public string? Next
    {
        set
        {
            _nextChord.Active = value is not null;
            _chordOnCard?.Position = new(0, value is null ? -DropWithoutNext : 0);
            if (value is not null && _nextBall.Chord != value)
                _nextBall.Chord = value;
        }
    }

    /// <summary>Shows a chord of a repeating sequence, and the next one that differs from it.</summary>
    public void Show(IReadOnlyList<string> chords, int index)
    {
        Chord = chords[index];
        Next = chords.Skip(index + 1).Concat(chords).FirstOrDefault(chord => chord != Chord);
    }

    protected override void StartStep()
    {
        base.StartStep();
        SubscribeToInstrument().LogErrors();
    }

    private async Task SubscribeToInstrument()
    {
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(HeldChord));
        if (Exists)
        {
            SubscribeUntilDestroy(
                CoreModelLocator.CoreModel.CursorInstrumentDefinitionData(),
                instrument => LoadChords(configuration, instrument.UkuleleTuning).LogErrors());
        }
    }

    private async Task LoadChords(IContentConfiguration configuration, TuningType tuning)
    {
        if (await configuration.ReadChordsIfCurrent(tuning) is not { } chords || !Exists)
            return;
        _fretboard.SetChord(null, false);
        _fretboard.FretboardFingering = chords;
        Draw();
        InstrumentChanged?.Invoke(chords);
    }

    private void Draw() => _fretboard.SetChord(
        _fretboard.FretboardFingering is IStringInstrumentDefinition table && table.Chords.Contains(Chord)
            ? Chord : null, true);
}
