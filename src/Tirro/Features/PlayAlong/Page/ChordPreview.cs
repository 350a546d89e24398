using Orvo.Music.Instrument;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows the current and the next chord, with names and diagrams.</summary>
internal sealed class ChordPreview
{
    private const float RingSize = 70;

    /// <summary>The opacity of the next chord where it stands beside the current one.</summary>
    private const float NextChordAlpha = 0.75f;

    /// <summary>Scales the chord's ball in a low window, to leave room for the diagram.</summary>
    private const float LowWindowHeadScale = 0.8f;

    private readonly ChordBall _currentBall = ChordBalls.Build(Anchored.TopLeft(7, 7, 56, 56));
    private readonly ChordBall _nextBall = ChordBalls.Build(Anchored.TopLeft(0, 0, 36, 36));
    private readonly TirroFretboard _currentDiagram = Fretboards.Build(FretboardMeasures.PlayAlong);
    private readonly TirroFretboard _nextDiagram = Fretboards.Build(FretboardMeasures.Next);
    private readonly TextLabel _currentName = Parts.Label("", "Heading 3");
    private readonly TextLabel _nextName = Parts.Label("", "Title 2", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _currentPart;
    private readonly SceneObject _nextPart;

    /// <summary>Contains both chords.</summary>
    private readonly SceneObject _pair;

    /// <summary>Contains the current chord of a song that has no other. It is as large as that, which then stands in
    /// the middle.</summary>
    private readonly SceneObject _single;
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

    public ChordPreview()
    {
        var currentRect = Anchored.TopLeft(27, 0, 184, 300);
        var headRect = Anchored.TopLeft(11, 0, 184, 76);
        var diagramRect = Anchored.TopLeft(0, 80, 184, 217);
        var captionRect = Anchored.TopLeft(80, 14, 100, 16);
        var nameRect = Anchored.TopLeft(80, 30, 180, 28);
        var lowNameRect = Anchored.TopLeft(80, 19, 140, 28);
        // The name keeps its size, although it lies in a part that is scaled down.
        lowNameRect.Scale = new(1 / LowWindowHeadScale);
        // Long names of chords are shrunk.
        _currentName.Wrap = false;
        _currentName.MinSize = 12;
        _nextName.Wrap = false;
        _nextName.MinSize = 10;
        _nextPart = BuildNextChord();
        _currentPart = new("Now")
        {
            RectNode.Fill(),
            new SceneObject("Chord now")
            {
                currentRect,
                Responsive.Layouts(currentRect, ScaledRect(16, 9, 1), ScaledRect(34, 10, 1.22f),
                    Anchored.TopLeft(0, 0, 264, 190)),
                new SceneObject("Name of the chord")
                {
                    headRect,
                    Responsive.Layouts(headRect,
                        ScaledRect(0, 0, LowWindowHeadScale), Anchored.TopLeft(-14, 0, 184, 76),
                        Anchored.TopLeft(0, 40, 100, 110)),
                    new SceneObject("Completeness")
                    {
                        Anchored.TopLeft(0, 0, RingSize, RingSize),
                        new Ring { Thickness = 4, Colour = Theme.Colour("bar-track") },
                        new SceneObject("Heard") { RectNode.Fill(), _completeness },
                    },
                    _currentBall,
                    Parts.Text("Now", "Overline", captionRect, "text-secondary").With(
                        Responsive.Layouts(captionRect, Anchored.Hidden(), captionRect, Anchored.Hidden())),
                    new SceneObject("Name")
                    {
                        nameRect, Responsive.Layouts(nameRect, lowNameRect, nameRect, Anchored.TopLeft(0, 76, 100, 28)),
                        _currentName,
                    },
                },
                new SceneObject("Diagram")
                {
                    diagramRect,
                    Responsive.Layouts(
                        diagramRect, Anchored.TopLeft(0, 80 * LowWindowHeadScale, 184, 217), diagramRect,
                        ScaledRect(104, 0, 0.87f, 217)), _currentDiagram,
                },
            },
        };
        _pair = BuildScaledPart(new(372, 300), new(292, 592), new(372, 190)).With(_currentPart, _nextPart);
        _single = BuildScaledPart(new(238, 300), new(292, 394), new(264, 190));
        Object = new("Chords") { _card, _single, _pair };
    }

    public SceneObject Object { get; }

    /// <summary>Whether the chords stand on a card of their own, beside the song's bars.</summary>
    public bool HasCard
    {
        set
        {
            _card.Enabled = value;
            _nextPart.GetOrAdd<Group>().Alpha = value ? 1 : NextChordAlpha;
        }
    }

    /// <summary>Whether the song has only one chord, and no next one to show.</summary>
    public bool HasOnlyOneChord
    {
        set
        {
            _currentPart.SetParent(value ? _single : _pair);
            // The current chord comes before the next one.
            _currentPart.MoveToBack();
        }
    }

    public IStringInstrumentDefinition? Fingering
    {
        get;
        set => _currentDiagram.FretboardFingering = _nextDiagram.FretboardFingering = field = value;
    }

    /// <summary>Shows the current and the next chord. In a rest the last one stays.</summary>
    public void Show(IKaraokeContentChord? current, IKaraokeContentChord? next)
    {
        if (current?.Id is { } name)
        {
            _currentBall.Chord = name;
            _currentName.Text = ChordNames.GetReadableName(name);
            _currentDiagram.SetChord(NameForDiagram(name), animated: false);
        }

        _nextPart.Active = next is not null;
        if (next?.Id is not { } following)
            return;
        _nextBall.Chord = following;
        _nextName.Text = ChordNames.GetReadableName(following);
        _nextDiagram.SetChord(NameForDiagram(following), animated: false);
    }

    /// <summary>Lets the diagram pulse, since its chord has begun, and clears what was heard before.</summary>
    public void Pulse()
    {
        Reset();
        _currentDiagram.Pulse();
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

    /// <summary>Marks the current chord as heard.</summary>
    public void Accept()
    {
        _isAccepted = true;
        _completeness.Amount = 1;
    }

    /// <summary>Builds a part of one of these sizes, which is scaled to fill its parent. Phones in landscape have room
    /// for a single chord.</summary>
    private static SceneObject BuildScaledPart(Vector2 upright, Vector2 tablet, Vector2 smallUpright)
    {
        var rect = Anchored.Middle(upright.X, upright.Y);
        return new("Scaled content")
        {
            rect, new FillScaled(),
            Responsive.Layouts(rect, Anchored.Middle(216, 300), Anchored.Middle(tablet.X, tablet.Y),
                Anchored.Middle(smallUpright.X, smallUpright.Y)),
        };
    }

    /// <summary>Builds the next chord. Phones in landscape hide it; on tablets it stands below a line, large enough
    /// to be read from a chair.</summary>
    private SceneObject BuildNextChord()
    {
        var nextRect = Anchored.TopLeft(241, 122, 131, 178);
        var ballRect = _nextBall.Rect;
        var captionRect = Anchored.TopLeft(44, 10, 80, 16);
        var diagramRect = Anchored.TopLeft(0, 48, 105, 125);
        var tabletDiagramRect = Anchored.TopLeft(32, 20, 105, 125);
        tabletDiagramRect.Scale = new(1.3f);
        var tabletBallRect = Anchored.TopLeft(188, 62, 36, 36);
        tabletBallRect.Scale = new(1.65f);
        _nextBall.Object.Add(Responsive.Layouts(ballRect, ballRect, tabletBallRect));
        return new("Next chord")
        {
            new Group { Alpha = NextChordAlpha }, nextRect,
            Responsive.Layouts(
                nextRect, ScaledRect(10, 290, 0), Anchored.TopLeft(0, 394, 292, 198), ScaledRect(278, 32, 0.89f, 178)),
            _nextBall,
            Parts.Text("Next", "Overline", captionRect, "text-secondary").With(
                Responsive.Layouts(captionRect, captionRect, Anchored.TopLeft(188, 38, 80, 16))),
            new SceneObject("Diagram")
            {
                diagramRect, Responsive.Layouts(diagramRect, diagramRect, tabletDiagramRect),
                _nextDiagram,
            },
            BuildForTablets("Name", Anchored.TopLeft(188, 130, 100, 24), _nextName),
            BuildForTablets(
                "Line", Anchored.TopLeft(20, 0, 252, 1), new RoundedImage { Colour = Theme.Colour("border-default") }),
        };
    }

    private static SceneObject BuildForTablets(string name, RectNode rect, Component component)
    {
        var hidden = Anchored.Hidden();
        return new SceneObject(name) { hidden, Responsive.Layouts(hidden, hidden, rect) }.With(component);
    }

    private static RectNode ScaledRect(float x, float y, float scale, float height = 300)
    {
        var rect = Anchored.TopLeft(x, y, 184, height);
        rect.Scale = new(scale);
        return rect;
    }

    /// <summary>Returns the chord's name, or null if the instrument has no diagram for it.</summary>
    private string? NameForDiagram(string chord) => Fingering?.Chords.Contains(chord) == true ? chord : null;
}
