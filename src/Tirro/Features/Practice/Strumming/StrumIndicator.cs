using Orvo.Music.Strum;

namespace Tirro.Practice;

/// <summary>Shows the strokes of a strumming pattern in a row, with the syllables to count aloud.</summary>
public sealed class StrumIndicator : Behaviour, IStrumIndicator
{
    /// <summary>The number of beats in two bars of common time.</summary>
    private const int TwoBars = 8;

    /// <summary>Strokes above this volume are accents.</summary>
    private const float PlainDynamics = 0.8f;

    private static readonly string[] SubCounts = ["", "+", "a"];
    private static readonly string[] SubCounts16 = ["", "e", "+", "a"];

    private readonly List<StrokeRepresentationImplementation> _strokes = [];

    /// <summary>The parent of the strokes.</summary>
    public required SceneObject StrumArray { get; init; }

    /// <summary>Creates a downstroke.</summary>
    public required Func<StrokeRepresentationImplementation> DownstrokePrefab { get; init; }
    public required Func<StrokeRepresentationImplementation> UpstrokePrefab { get; init; }
    public required Func<StrokeRepresentationImplementation> InvisibletrokePrefab { get; init; }

    /// <summary>Shows the chord, if the page has one.</summary>
    public TextLabel? ChordNameLabel { get; init; }

    public IReadOnlyList<StrokeRepresentationImplementation> Strokes => _strokes;

    public StrokeType CurrentStrumType { get; private set; } = StrokeType.None;

    public void SetStrumChordName(string chord) => ChordNameLabel?.Text = chord;

    public void Init(IStrummingPattern pattern)
    {
        foreach (var stroke in _strokes)
            stroke.Object.Destroy();
        _strokes.Clear();
        // The hand keeps moving down and up, even where it doesn't strike.
        var isDown = true;
        for (var i = 0; i < pattern.Strokes.Count; i++)
        {
            var type = pattern.Strokes[i].Type;
            isDown = type switch
            {
                StrokeType.Downstroke => true,
                StrokeType.Upstroke => false,
                _ => isDown,
            };
            var stroke = type == StrokeType.Invisible ? InvisibletrokePrefab()
                : isDown ? DownstrokePrefab() : UpstrokePrefab();
            StrumArray.Add(stroke.Object);
            stroke.Init(type, CountOf(i, pattern.Strokes.Count, pattern.Duration));
            stroke.IsAccented = pattern.Strokes[i].Dynamics > PlainDynamics;
            _strokes.Add(stroke);
            if (type != StrokeType.Invisible)
                isDown = !isDown;
        }

        StrumArray.Rect.Scale = Vector2.One;
    }

    public void UpdatePosition(int pos)
    {
        CurrentStrumType = _strokes[pos].Type;
        _strokes[pos].Active();
    }

    /// <summary>Returns the syllable of a stroke, as in "1 + 2 +", "1 + a 2 + a" or "1 e + a". Finer strokes have none.
    /// A pattern of two bars starts at 1 again.</summary>
    public static string CountOf(int stroke, int strokes, int beats)
    {
        var perBeat = beats > 0 ? strokes / beats : 0;
        var (beat, part) = perBeat > 0 ? (stroke / perBeat, stroke % perBeat) : (0, stroke);
        return part == 0
            ? $"{(beats == TwoBars ? beat % (TwoBars / 2) : beat) + 1}"
            : (perBeat <= 3 ? SubCounts : SubCounts16).ElementAtOrDefault(part) ?? "";
    }
}
