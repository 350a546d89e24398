namespace Tirro.PlayAlong;

/// <summary>The chords above a bar, in an object as wide as it. Markers are made as the first bar needs them, and stay
/// for all others.</summary>
internal sealed class TirroKaraokeScrollingPlaybackChords(RowMetrics look, SceneObject parent)
{
    /// <summary>What a bar has beyond them is not shown.</summary>
    private const int ChordCountMax = 12;

    private readonly List<TirroKaraokeScrollingPlaybackChord> _chords = [];

    public int Count => _chords.Count;

    /// <summary>Where the bar begins and ends, from the left edge of its row.</summary>
    public float BarBeginningPosition => look.FirstBeat;

    public float BarEndingPosition => parent.Rect.Width;

    public TirroKaraokeScrollingPlaybackChord this[int index] => _chords[index];

    public IReadOnlyList<IKaraokeContentChord> Content
    {
        set
        {
            while (Count < Math.Min(value.Count, ChordCountMax))
            {
                _chords.Add(new(look));
                parent.Add(_chords[^1].Object);
            }

            for (var i = 0; i < Count; i++)
            {
                var chord = value.ElementAtOrDefault(i);
                _chords[i].Show(chord?.Id, chord is null ? 0 : XOf(chord.Position - MathF.Floor(chord.Position)));
            }
        }
    }

    public float Scale
    {
        set
        {
            foreach (var chord in _chords)
                chord.Scale = value;
        }
    }

    /// <summary>The chord that stands there, and covers whatever else does.</summary>
    public TirroKaraokeScrollingPlaybackChord? At(float x) =>
        _chords.Find(chord => chord.Object.Active && Math.Abs(chord.X - x) < 1);

    /// <summary>Of a part of the bar, from the left edge of the row.</summary>
    public float XOf(float part) => float.Lerp(BarBeginningPosition, BarEndingPosition, part);
}
