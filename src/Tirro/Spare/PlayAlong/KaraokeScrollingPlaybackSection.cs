/*
 * Shows one bar with a fixed set of chord markers that are built once and refilled by each call of
 * Show. The markers and their places share an index, so moving a place moves the marker built on
 * it. Show also resets each phase to 0, which takes back any swelling.
 */
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>A bar of the plain view: its chords above its words.</summary>
internal sealed class KaraokeScrollingPlaybackSection : ScrollingPlaybackSection
{
    private const int ChordCountMax = 5;
    private const float Height = 64;
    private const float ChordSize = 34;

    private readonly RectNode[] _places =
        [.. Enumerable.Range(0, ChordCountMax).Select(static _ => new RectNode
        {
            Anchor = new(0, 1), Position = new(0, -ChordSize / 2), SizeDelta = new(ChordSize),
        })];

    public KaraokeScrollingPlaybackSection() : base(new("Bar") { Place.Top(Height), new Group() })
    {
        Chords = [.. _places.Select(static place => new Marker(ChordBalls.Build(place)))];
        foreach (var chord in Chords)
            Object.Add(chord.Object);
        Object.Add(Lyrics.Object);
    }

    public IReadOnlyList<BasicKaraokeScrollingPlaybackChord> Chords { get; }

    public KaraokeScrollingPlaybackLyrics Lyrics { get; } = new(Place.Bottom(24));

    /// <exception cref="Contract.AssertionException">There are more chords than markers.</exception>
    public void Show(int index, IKaraokeContentSection section, float width)
    {
        // Checked first, since chords beyond the fifth would have no marker and go missing
        // silently.
        Contract.Assert(section.Chords.Count <= ChordCountMax, $"Bar {index} has {section.Chords.Count} chords.");
        Object.Name = $"Bar {index}";
        for (var i = 0; i < Chords.Count; i++)
        {
            // Surplus markers are only hidden, and keep their old chord and place until a later
            // bar needs them.
            Chords[i].Object.Active = i < section.Chords.Count;
            if (i >= section.Chords.Count)
                continue;
            var position = section.Chords[i].Position;
            // Only the fraction of the position counts within the bar: 6.25 at a width of 200
            // gives X = 50.
            _places[i].Position = _places[i].Position with { X = (position - MathF.Floor(position)) * width };
            (Chords[i].Id, Chords[i].Phase) = (section.Chords[i].Id ?? "", 0);
        }

        (Lyrics.Content, Lyrics.Phase) = (section.Lyrics, 0);
    }

    /// <summary>Swells while it is being struck.</summary>
    private sealed class Marker(ChordBall ball) : BasicKaraokeScrollingPlaybackChord(ball.Object)
    {
        private const float Swelling = 0.3f;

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
                // Jumps to almost 1.3 as the phase leaves 0, then shrinks evenly: 1.15 at 0.5, and
                // 1 again at 1.
                Object.Rect.Scale = new(value > 0 ? 1 + Swelling * (1 - value) : 1);
            }
        }
    }
}
