using Orvo.Music.Instrument;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows the current and the next chord, with names and diagrams.</summary>
internal sealed class ChordPreview
{
    private const float RingSize = 70;

    /// <summary>The opacity of the next chord where it stands beside the current one.</summary>
    private const float NextChordAlpha = 0.75f;

    /// <summary>Scales the chord's name in a low window, to leave room for the diagram.</summary>
    private const float LowWindowNameScale = 0.8f;

    /// <summary>How far the current chord moves to stand in the middle when there is no next one.</summary>
    private const float OffsetToMiddle = 67;

    private readonly ChordBall _now = ChordBalls.Build(Anchored.At(7, 7, 56, 56));
    private readonly ChordBall _next = ChordBalls.Build(Anchored.At(0, 0, 36, 36));
    private readonly TirroFretboard _nowBoard = Fretboards.Build(FretboardMeasures.PlayAlong);
    private readonly TirroFretboard _nextBoard = Fretboards.Build(FretboardMeasures.Next);
    private readonly TextLabel _name = Parts.Label("", "Heading 3");
    private readonly TextLabel _nextName = Parts.Label("", "Title 2", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _nowPart;
    private readonly SceneObject _nextPart;
    private readonly RoundedImage _card = new()
    {
        Radius = Cards.Radius, Shadow = Theme.Elevation("1"), Enabled = false,
    };

    /// <summary>Shows how much of the chord is heard.</summary>
    private readonly Ring _completeness = new()
    {
        Thickness = 4, Amount = 0, Colour = Theme.Colour("icon-success"),
    };

    private bool _isAccepted;
    private bool _isAlone;

    public ChordPreview()
    {
        var whole = Anchored.Middle(372, 300);
        var nowPlace = Anchored.At(27, 0, 184, 300);
        var now = Anchored.At(11, 0, 184, 76);
        var diagram = Anchored.At(0, 80, 184, 217);
        var word = Anchored.At(80, 14, 100, 16);
        var name = Anchored.At(80, 30, 180, 28);
        var lowName = Anchored.At(80, 19, 140, 28);
        lowName.Scale = new(1 / LowWindowNameScale);
        // Long names of chords are shrunk.
        _name.Wrap = false;
        _name.MinSize = 12;
        _nextName.Wrap = false;
        _nextName.MinSize = 10;
        _nextPart = Next();
        _nowPart = new("Now")
        {
            RectNode.Fill(),
            new SceneObject("Chord now")
            {
                nowPlace,
                Responsive.Layouts(nowPlace, Scaled(16, 9, 1), Scaled(34, 10, 1.22f), Anchored.At(0, 0, 264, 190)),
                new SceneObject("Name of the chord")
                {
                    now,
                    Responsive.Layouts(now,
                        Scaled(0, 0, LowWindowNameScale), Anchored.At(-14, 0, 184, 76), Anchored.At(0, 40, 100, 110)),
                    new SceneObject("Completeness")
                    {
                        Anchored.At(0, 0, RingSize, RingSize),
                        new Ring { Thickness = 4, Colour = Theme.Colour("bar-track") },
                        new SceneObject("Heard") { RectNode.Fill(), _completeness },
                    },
                    _now,
                    Parts.Text("Now", "Overline", word, "text-secondary").With(
                        Responsive.Layouts(word, Anchored.Hidden(), word, Anchored.Hidden())),
                    new SceneObject("Name")
                    {
                        name, Responsive.Layouts(name, lowName, name, Anchored.At(0, 76, 100, 28)), _name,
                    },
                },
                new SceneObject("Diagram")
                {
                    diagram,
                    Responsive.Layouts(
                        diagram, Anchored.At(0, 80 * LowWindowNameScale, 184, 217), diagram,
                        Scaled(104, 0, 0.87f, 217)), _nowBoard,
                },
            },
        };
        Object = new("Chords")
        {
            _card,
            new SceneObject("Design")
            {
                whole, new FillScaled(),
                Responsive.Layouts(whole,
                    Anchored.Middle(216, 300), Anchored.Middle(292, 592), Anchored.Middle(372, 190)),
                _nowPart, _nextPart,
            },
        };
    }

    public SceneObject Object { get; }

    /// <summary>Whether the chords stand on a card of their own, beside the rows.</summary>
    public bool HasCard
    {
        set
        {
            _card.Enabled = value;
            _nextPart.Require<Group>().Alpha = value ? 1 : NextChordAlpha;
            Align();
        }
    }

    /// <summary>Whether the song has only one chord, and no next one to show.</summary>
    public bool IsAlone
    {
        set
        {
            _isAlone = value;
            Align();
        }
    }

    public IStringInstrumentDefinition? Fingering
    {
        get;
        set => _nowBoard.FretboardFingering = _nextBoard.FretboardFingering = field = value;
    }

    /// <summary>Shows the current and the next chord. In a rest the last one stays.</summary>
    public void Show(IKaraokeContentChord? current, IKaraokeContentChord? next)
    {
        if (current?.Id is { } name)
        {
            _now.Chord = name;
            _name.Text = ChordNames.Spell(name);
            _nowBoard.SetChord(IfHasDiagram(name), animated: false);
        }

        _nextPart.Active = next is not null;
        if (next?.Id is not { } following)
            return;
        _next.Chord = following;
        _nextName.Text = ChordNames.Spell(following);
        _nextBoard.SetChord(IfHasDiagram(following), animated: false);
    }

    /// <summary>Marks that the next chord has begun.</summary>
    public void Pulse()
    {
        Reset();
        _nowBoard.Pulse();
    }

    /// <summary>Clears how much was heard of the chord.</summary>
    public void Reset()
    {
        _isAccepted = false;
        _completeness.Amount = 0;
    }

    /// <summary>Shows how much of the chord is heard, where 1 is all of it. An accepted chord stays complete.</summary>
    public void ShowCompleteness(float completeness)
    {
        if (!_isAccepted)
            _completeness.Amount = Math.Clamp(completeness, 0, 1);
    }

    public void Accept()
    {
        _isAccepted = true;
        _completeness.Amount = 1;
    }

    private void Align() => _nowPart.Rect.Position = new(_isAlone && !_card.Enabled ? OffsetToMiddle : 0, 0);

    /// <summary>Builds the next chord. Phones in landscape hide it; on tablets it stands below a line, with its name
    /// beside it.</summary>
    private SceneObject Next()
    {
        var place = Anchored.At(241, 122, 131, 178);
        var ball = _next.Rect;
        var word = Anchored.At(44, 10, 80, 16);
        var diagram = Anchored.At(0, 48, 105, 125);
        _next.Object.Add(Responsive.Layouts(ball, ball, Anchored.At(145, 78, 40, 40)));
        return new("Next chord")
        {
            new Group { Alpha = NextChordAlpha }, place,
            Responsive.Layouts(
                place, Scaled(10, 290, 0), Anchored.At(0, 394, 292, 198), Scaled(278, 32, 0.89f, 178)), _next,
            Parts.Text("Next", "Overline", word, "text-secondary").With(
                Responsive.Layouts(word, word, Anchored.At(145, 54, 80, 16))),
            new SceneObject("Diagram")
            {
                diagram, Responsive.Layouts(diagram, diagram, Anchored.At(20, 24, 105, 125)), _nextBoard,
            },
            OnTablets("Name", Anchored.At(194, 86, 94, 24), _nextName),
            OnTablets("Line", Anchored.At(20, 0, 252, 1), new RoundedImage { Colour = Theme.Colour("border-default") }),
        };
    }

    private static SceneObject OnTablets(string name, RectNode place, Component look)
    {
        var nowhere = Anchored.Hidden();
        return new SceneObject(name) { nowhere, Responsive.Layouts(nowhere, nowhere, place) }.With(look);
    }

    private static RectNode Scaled(float x, float y, float scale, float height = 300)
    {
        var place = Anchored.At(x, y, 184, height);
        place.Scale = new(scale);
        return place;
    }

    /// <summary>The chord's name, or null if the instrument has no diagram for it.</summary>
    private string? IfHasDiagram(string chord) => Fingering?.Chords.Contains(chord) == true ? chord : null;
}
