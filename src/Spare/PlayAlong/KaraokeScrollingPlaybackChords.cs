/*
 * Builds five markers once and refills them for whichever bar is shown. Show places and names as
 * many markers as there are chords and deactivates the rest; during playback the phase of each
 * marker is then set through the indexer, and ResetPhases ends the emphasis. _rects and _chords
 * run in parallel: the same index means the same marker in both.
 */
using Tirro.PlayAlong;
using Tirro.UI;

namespace Spare;

/// <summary>The chord markers of a bar in the simple view, each at its position.</summary>
internal sealed class KaraokeScrollingPlaybackChords
{
    private const int ChordCountMax = 5;
    private const float ChordSize = 34;

    private readonly RectNode[] _rects =
        [.. Enumerable.Range(0, ChordCountMax).Select(static _ => new RectNode
        {
            Anchor = new(0, 1), Position = new(0, -ChordSize / 2), SizeDelta = new(ChordSize),
        })];

    private readonly Marker[] _chords;

    public KaraokeScrollingPlaybackChords()
    {
        _chords = [.. _rects.Select(static rect => new Marker(ChordBalls.Build(rect)))];
        Object = new SceneObject("Chords") { RectNode.Fill() }.With(_chords.Select(static chord => chord.Object));
    }

    public SceneObject Object { get; }

    public int Count => _chords.Length;

    public BasicKaraokeScrollingPlaybackChord this[int index] => _chords[index];

    /// <exception cref="Contract.AssertionException">There are more chords than markers.</exception>
    public void Show(IReadOnlyList<IKaraokeContentChord> chords, float width)
    {
        Contract.Assert(chords.Count <= Count, $"A bar has {chords.Count} chords.");
        for (var i = 0; i < Count; i++)
        {
            _chords[i].Object.Active = i < chords.Count;
            if (i >= chords.Count)
                continue;
            var position = chords[i].Position;
            // Chord positions count bars from the start of the song, so only the fraction places
            // the marker: 6.25 at a width of 400 gives X = 100. Y stays as built.
            _rects[i].Position = _rects[i].Position with { X = (position - MathF.Floor(position)) * width };
            _chords[i].Id = chords[i].Id ?? "";
            _chords[i].Phase = 0;
        }
    }

    public void ResetPhases()
    {
        foreach (var chord in _chords)
            chord.Phase = 0;
    }

    /// <summary>A marker that is larger for a moment when its chord is struck.</summary>
    private sealed class Marker(ChordBall ball) : BasicKaraokeScrollingPlaybackChord(ball.Object)
    {
        private const float MaxGrowth = 0.3f;

        public override string Id
        {
            get => base.Id;
            set => ball.Chord = base.Id = value;
        }

        public override float Phase
        {
            get => base.Phase;
            set
            {
                base.Phase = value;
                // The marker is largest just after the strike and shrinks as the phase nears 1:
                // 0.1 gives 1.27 and 0.5 gives 1.15. Phase 0 means no emphasis, so it gives
                // exactly 1.
                Object.Rect.Scale = new(value > 0 ? 1 + MaxGrowth * (1 - value) : 1);
            }
        }
    }
}
