using Modules.Audio.Chords;
using Orvo.Music.Instrument;

namespace Tirro.PlayAlong;

/// <summary>Shows which chord is to be played, and hears whether it is.</summary>
internal sealed class ChordFollower
{
    private readonly KaraokeChordScheduler _scheduler = new();
    private readonly SongTransport _transport;
    private int _picks;
    private bool _isRest;

    public ChordFollower(
        TirroKaraokeScrollingPlayback rows, KaraokeChordTracker tracker, KaraokeMicrophone microphone,
        SongTransport movement)
    {
        Rows = rows;
        Tracker = tracker;
        Microphone = microphone;
        _transport = movement;
        _scheduler.OnDidEnterChord = Enter;
        _transport.JumpingBack += () => Tracker.CurrentPlaythrough?.LeaveChord();
        rows.ChordsChanged += Preview.Show;
        tracker.OnAcceptChord.AddListener(Accept);
        tracker.OnUpdateCompleteness.AddListener(Preview.ShowCompleteness);
        tracker.Judge.StrumJudged.AddListener(CountStrum);
        microphone.ObstacleChanged += IgnoreUnheardChords;
    }

    /// <summary>The learner has played the chord that was wanted.</summary>
    public event Action? Accepted;

    public ChordPreview Preview { get; } = new();

    public TirroKaraokeScrollingPlayback Rows { get; }

    public KaraokeChordTracker Tracker { get; }

    public KaraokeMicrophone Microphone { get; }

    /// <summary>Strings that are picked in a bar. Whoever strums such a song plays its chords, too.</summary>
    public int Picks
    {
        set => (_picks, Tracker.AcceptsPlucks) = (value, value > 0);
    }

    /// <summary>As the song wanted it, whether anybody listened or not.</summary>
    public string LastChord { get; private set; } = "";

    /// <summary>Goes along with a song, or with none.</summary>
    public void SetupChordScheduler(IKaraokeContent? content)
    {
        Rows.Content = content;
        _scheduler.Content = content;
    }

    public void Prepare(IStringInstrumentDefinition fingering)
    {
        Preview.Fingering = fingering;
        Tracker.SetInstrument(fingering);
        Tracker.SetInstrumentDefinition(fingering);
        Microphone.RequestMicPermission();
    }

    /// <summary>Counts from nothing.</summary>
    public void Begin(string songId)
    {
        LastChord = "";
        Tracker.Begin(songId);
        Preview.Reset();
    }

    /// <summary>For a learner who has a look at something else.</summary>
    public Playthrough? Leave()
    {
        if (!_isRest)
            Tracker.CurrentPlaythrough?.Leave();
        return Tracker.CurrentPlaythrough;
    }

    /// <summary>Chords that are passed over on the way to another place were never to be played.</summary>
    private void Enter(IKaraokeContentChord chord)
    {
        _isRest = chord.Id is null;
        if (chord.Id is null || _transport.IsJumping)
            return;
        LastChord = chord.Id;
        Tracker.RequiredPlucks = Math.Max(1, (int)MathF.Round(chord.Duration * _picks));
        Tracker.SetTargetChord(chord.Id);
        IgnoreUnheardChords(Microphone.Obstacle);
        Preview.Pulse();
    }

    /// <summary>Whoever stops the song, or has nothing to play, may tune or try something else. What a strum lacks
    /// tells nothing of strings that are picked.</summary>
    private void CountStrum(StrumResult strum)
    {
        if (!_isRest && _transport.Transport is { Transporting: true })
            Tracker.CurrentPlaythrough?.CountStrum(_picks > 0 ? new(StrumFault.Other) : strum);
    }

    /// <summary>What nobody listens to isn't missed. That a microphone is switched off shows only after some chords;
    /// one that fell silent by itself hears the next strum.</summary>
    private void IgnoreUnheardChords(HearingObstacle obstacle)
    {
        if (obstacle != HearingObstacle.None)
            Tracker.CurrentPlaythrough?.IgnoreMissedSince(Stage.Running.Microphone.LastSignalTime);
    }

    private void Accept()
    {
        Rows.OnCorrectChordDetected();
        Preview.Accept();
        Accepted?.Invoke();
    }
}
