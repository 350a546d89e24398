using Orvo.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>One bar of a song: chords above their beats, lyrics, and a fill that grows with the music.</summary>
internal sealed class TirroKaraokePlayerBar : ScrollingPlaybackSection
{
    /// <summary>The maximum number of beats that a bar shows, including half beats.</summary>
    private const int MaxBeats = 12;

    /// <summary>How long it takes to fill the ball of a beat, in measures.</summary>
    private const float BallAnimationDuration = 0.04f;

    /// <summary>The size of the chords above the bar that is played, relative to the others.</summary>
    private const float ActiveScale = 1.3f;

    /// <summary>A narrower fill isn't shown.</summary>
    private const float MinVisibleFillWidth = 1;
    private const float LyricMargin = 10;

    private readonly RowMetrics _metrics;

    /// <summary>Makes the bar paler while it waits. Another group, on the row itself, fades it when it appears or
    /// disappears.</summary>
    private readonly Group _group;
    private readonly RectNode _playhead;
    private readonly RoundedImage _card;
    private readonly Mask _mask;
    private readonly TirroKaraokeScrollingPlaybackLyrics _lyrics;
    private readonly TirroBeatBall[] _balls;

    /// <summary>For each beat the chord whose marker stands on it, or null.</summary>
    private readonly TirroKaraokeScrollingPlaybackChord?[] _chordsOnBeats =
        new TirroKaraokeScrollingPlaybackChord?[MaxBeats];
    private readonly TirroKaraokeScrollingPlaybackChords _chords;
    private int _visibleBalls;

    /// <summary>Where the bar begins in the song, in measures.</summary>
    private float _barPosition;

    public TirroKaraokePlayerBar(RowMetrics metrics) : this(metrics, new Group(), new SceneObject("Bar")) { }

    private TirroKaraokePlayerBar(RowMetrics metrics, Group group, SceneObject row) : base(row.With(new Group()))
    {
        _metrics = metrics;
        _group = group;
        _playhead = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
        _card = new() { Shadow = Theme.Elevation("2") };
        _mask = new();
        _lyrics = new(metrics.PassiveHeight, LyricMargin, metrics.LyricStyle);
        _balls = [.. Enumerable.Range(0, MaxBeats).Select(_ => new TirroBeatBall(metrics))];
        row.Add(new RectNode { AnchorMin = new(0, 1), AnchorMax = Vector2.One, Pivot = new(0, 1) });
        var content = new SceneObject("Content")
        {
            RectNode.Fill(), _group, new SceneObject("Card") { RectNode.Fill(), _card }, _lyrics.Ahead,
            new SceneObject("Played")
            {
                RectNode.Fill(), _mask,
                new SceneObject("Playhead")
                {
                    _playhead, new RoundedImage { Colour = Theme.Colour("playhead") }, new Mask(), _lyrics.Sung,
                },
            },
        }.With(_balls.Select(static ball => ball.Object));
        row.Add(content);
        _chords = new(metrics, content);
    }

    /// <summary>The index of the song's section that is shown. Each section is a bar of the song.</summary>
    public int Index { get; private set; } = -1;

    /// <summary>The song's position, in measures.</summary>
    public float Position
    {
        set
        {
            UpdatePlayhead(value);
            UpdateBallsDisplay(value);
        }
    }

    /// <summary>Changes the bar's size: 0 while it waits, 1 while it plays.</summary>
    public float TransitionPhase
    {
        set
        {
            var phase = Math.Clamp(value, 0, 1);
            Object.Rect.SizeDelta = new(0, float.Lerp(_metrics.PassiveHeight, _metrics.ActiveHeight, phase));
            var radius = float.Lerp(_metrics.PassiveRadius, _metrics.ActiveRadius, phase);
            _card.Radius = radius;
            _mask.Radius = radius;
            _group.Alpha = float.Lerp(0.5f, 1, phase);
            _chords.Scale = float.Lerp(1, ActiveScale, phase);
        }
    }

    /// <summary>Shows a bar of the song.</summary>
    /// <param name="index">The index of the bar among the song's sections.</param>
    /// <param name="section">The chords and lyrics of the bar.</param>
    /// <param name="songMetre">The metre, unless the section has its own.</param>
    /// <param name="signs">The strokes, evenly spread over the bar.</param>
    public void Show(
        int index, IKaraokeContentSection section, TimeSignature songMetre, IReadOnlyList<string> signs)
    {
        var metre = section.TimeSignature ?? songMetre;
        Index = index;
        _barPosition = section.Position;
        Object.Name = $"Bar {index}";
        SetWidth((float)metre.Beats / songMetre.Beats);
        UpdatePositioning();
        _chords.Content = section.Chords;
        if (metre.IsCompound)
            SetCompoundBallPattern(metre, signs);
        else
            SetSimpleBallPattern(2 * metre.Beats, signs);
        _lyrics.Content = section.Lyrics;
    }

    /// <summary>Marks the current and the next chord, if they are in this bar. Each is given as the index of its
    /// section in the song, and its index in that section.</summary>
    public void HighlightChords((int Section, int Chord) current, (int Section, int Chord) next)
    {
        for (var i = 0; i < _chords.Count; i++)
        {
            _chords[i].State = (Index, i) == current ? ChordState.Active
                : (Index, i) == next ? ChordState.Normal : ChordState.Disabled;
        }
    }

    /// <summary>Marks the current chord as heard, if it is in this bar.</summary>
    public void OnCorrectChordDetected((int Section, int Chord) active)
    {
        if (active.Section == Index && active.Chord < _chords.Count)
            _chords[active.Chord].State = ChordState.Completed;
    }

    /// <summary>Sets the width, relative to a bar in the song's usual metre.</summary>
    private void SetWidth(float ratio) => Object.Rect.AnchorMax = new(Math.Clamp(ratio, 0, 1), 1);

    /// <summary>Aligns the lyrics to the chords.</summary>
    private void UpdatePositioning()
    {
        _lyrics.BarBeginningPosition = _chords.BarBeginningPosition - LyricMargin;
        _lyrics.BarEndingPosition = _chords.BarEndingPosition - LyricMargin;
    }

    /// <summary>Shows beats and half beats.</summary>
    private void SetSimpleBallPattern(int count, IReadOnlyList<string> signs) => ShowBalls(count, signs, static i =>
        i == 0 ? BeatEmphasisType.Strong : i % 2 == 0 ? BeatEmphasisType.Accented : BeatEmphasisType.Weak);

    private void SetCompoundBallPattern(TimeSignature metre, IReadOnlyList<string> signs) =>
        ShowBalls(metre.Beats, signs, metre.GetBeatPattern);

    private void ShowBalls(int count, IReadOnlyList<string> signs, Func<int, BeatEmphasisType> emphasisOf)
    {
        _visibleBalls = Math.Min(count, MaxBeats);
        for (var i = 0; i < _balls.Length; i++)
        {
            _balls[i].Object.Active = i < _visibleBalls;
            if (i >= _visibleBalls)
                continue;
            var x = _chords.XOf((float)i / _visibleBalls);
            // A pattern that doesn't fit the dots isn't shown.
            var sign = signs.Count == count ? signs[i] : "";
            _balls[i].Show(x, emphasisOf(i), sign);
            _chordsOnBeats[i] = _chords.ChordAt(x);
            // While a bar waits, its markers are transparent.
            _balls[i].Object.Active = _chordsOnBeats[i] is null;
            _chordsOnBeats[i]?.String = SongStrumming.IsString(sign) ? sign : "";
        }
    }

    private void UpdateBallsDisplay(float position)
    {
        for (var i = 0; i < _visibleBalls; i++)
        {
            var reached = (position - _barPosition - (float)i / _visibleBalls) / BallAnimationDuration;
            _balls[i].Fill(reached);
            _chordsOnBeats[i]?.Reached = reached;
        }
    }

    /// <summary>Fills the bar up to the position. The space before the first beat is filled at the end of the previous
    /// bar.</summary>
    private void UpdatePlayhead(float position)
    {
        var width = Math.Clamp(_chords.XOf(position - _barPosition), 0, Object.Rect.Width);
        _playhead.SizeDelta = new(width < MinVisibleFillWidth ? 0 : width, 0);
    }
}
