using Modules.Audio;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Guides the learner through the backing track of a jam: counts in, and shows the beats, the current chord
/// and the next one.</summary>
internal sealed class JamGuide : Behaviour
{
    public const float Width = 372;
    public const float Height = 150;

    private const int MaxBeats = 6;
    private const float BeatSize = 28;
    private const float FirstBeatX = 230;

    private readonly SoundSource _track;
    private readonly HeldChord _chord = HeldChord.BuildFlat(
        Anchored.Left(20, HeldChord.FlatWidth, HeldChord.FlatHeight));
    private readonly SceneObject _hint;
    private readonly SceneObject _trackGuide = new("Lead", active: false) { RectNode.Fill() };
    private readonly SoundSource[] _clicks = [.. Enumerable.Range(0, MaxBeats).Select(static _ => new SoundSource())];
    private readonly (SceneObject Object, RoundedImage Background)[] _beats;
    private JamClip? _clip;

    /// <summary>When the track begins, in the stage's unscaled time.</summary>
    private double _trackStart;

    /// <summary>The number of beats since the count-in began; -1 before it.</summary>
    private int _shownBeat = -1;

    public JamGuide(SoundSource track)
    {
        _track = track;
        _beats = [.. Enumerable.Range(0, MaxBeats).Select(static i =>
        {
            RoundedImage background = new() { Radius = CornerRadius.Capsule };
            return (new SceneObject($"Beat {i + 1}")
            {
                Anchored.TopLeft(FirstBeatX + i * (BeatSize + 3), (Height - BeatSize) / 2, BeatSize, BeatSize),
                background,
                new SceneObject("Count")
                {
                    Parts.Label($"{i + 1}", "Title 3", null, HorizontalAlignment.Center, VerticalAlignment.Middle),
                },
            }, background);
        })];
        _hint = Parts.Text(
            "We count in, and show you each chord.", "Body 1", Anchored.Inside(24, 0, 24, 0), null,
            HorizontalAlignment.Center, VerticalAlignment.Middle);
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = Cards.Card("Guide", Anchored.Middle(Width, Height))
            .With(this).With(new FillScaled())
            .With(_clicks.Select(static count => new SceneObject("Count-in") { count }))
            .With(_trackGuide.With(_beats.Select(static beat => beat.Object)).With(_chord.Object), _hint);
    }

    /// <summary>Raised with the index of the current chord in the track.</summary>
    public event Action<int>? ChordChanged;

    private double Now => Stage.Running.Clock.UnscaledTime;

    /// <summary>Plays a track after one bar of count-in.</summary>
    public void Begin(JamClip clip)
    {
        Clear();
        _clip = clip;
        _trackGuide.Active = true;
        _hint.Active = false;
        for (var i = 0; i < _beats.Length; i++)
            _beats[i].Object.Active = i < clip.Beats;
        var beatSeconds = 60 / clip.Tempo;
        var delay = Stage.Running.Mixer.LookaheadSeconds;
        for (var i = 0; i < Math.Min(clip.Beats, MaxBeats); i++)
        {
            // Only the first click is accented.
            _clicks[i].Clip = PackagedSounds.Clicks[i == 0 ? 0 : 2];
            _clicks[i].PlayIn(delay + i * beatSeconds);
        }

        _trackStart = Now + delay + clip.Beats * beatSeconds;
        _track.PlayIn(delay + clip.Beats * beatSeconds);
    }

    /// <summary>Pauses the track. It returns false during the count-in, which has to start again.</summary>
    public bool Pause()
    {
        var hasBegun = Now >= _trackStart;
        if (hasBegun)
            _track.Pause();
        else
            StopSounds();
        return hasBegun;
    }

    /// <summary>Stops the track, and shows the hint again.</summary>
    public void Clear()
    {
        StopSounds();
        _clip = null;
        _shownBeat = -1;
        _trackGuide.Active = false;
        _hint.Active = true;
    }

    protected override void UpdateStep()
    {
        if (_clip is not { Chords.Count: > 0 } clip || !_track.IsPlaying)
            return;
        var isCounting = Now < _trackStart;
        var beats = isCounting ? clip.Beats + (Now - _trackStart) * clip.Tempo / 60 : _track.Time * clip.Tempo / 60;
        var beat = Math.Max(0, (int)beats) + (isCounting ? 0 : clip.Beats);
        if (beat == _shownBeat)
            return;
        _shownBeat = beat;
        for (var i = 0; i < _beats.Length; i++)
            _beats[i].Background.Colour = Theme.Colour(i == beat % clip.Beats ? "accent1" : "surface-sunken");
        var chordIndex = isCounting ? 0 : (beat / clip.Beats - 1) % clip.Chords.Count;
        _chord.Show(clip.Chords, chordIndex);
        ChordChanged?.Invoke(chordIndex);
    }

    private void StopSounds()
    {
        _track.Stop();
        foreach (var count in _clicks)
            count.Stop();
    }
}
