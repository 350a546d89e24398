namespace Tirro.PlayAlong;

/// <summary>The chords above a bar. Their markers are created when needed, and reused.</summary>
internal sealed class TirroKaraokeScrollingPlaybackChords(RowMetrics metrics, SceneObject parent)
{
    /// <summary>The maximum number of chords in a bar. Further ones aren't shown.</summary>
    private const int ChordCountMax = 12;

    private readonly List<TirroKaraokeScrollingPlaybackChord> _chords = [];

    public int Count => _chords.Count;

    /// <summary>The x at which the bar begins in its row.</summary>
    public float BarBeginningPosition => metrics.FirstBeatX;

    public float BarEndingPosition => parent.Rect.Width;

    public TirroKaraokeScrollingPlaybackChord this[int index] => _chords[index];

    public IReadOnlyList<IKaraokeContentChord> Content
    {
        set
        {
            while (Count < Math.Min(value.Count, ChordCountMax))
            {
                _chords.Add(new(metrics));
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

    /// <summary>Returns the visible chord at an x, or null.</summary>
    public TirroKaraokeScrollingPlaybackChord? ChordAt(float x) =>
        _chords.Find(chord => chord.Object.Active && Math.Abs(chord.X - x) < 1);

    /// <summary>Returns the x in the row for a fraction of the bar.</summary>
    public float XOf(float fractionOfBar) => float.Lerp(BarBeginningPosition, BarEndingPosition, fractionOfBar);
}
