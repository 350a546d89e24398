using Modules.Audio.Chords;
using Orvo.Music.Instrument;

namespace Tirro.PlayAlong;

/// <summary>Follows the chords of a song while it plays: shows which one is due, and listens for it.</summary>
internal sealed class ChordFollower
{
    /// <summary>The part of a measure that a learner needs to play a chord to which the song has jumped.</summary>
    private const float MinPlayableMeasures = 0.5f;

    /// <summary>By how much of a measure a busy computer may notice the beginning of a chord too late.</summary>
    private const float MaxLateMeasures = 0.1f;

    /// <summary>The last part of a chord, in which a strum is meant for the next one.</summary>
    private const float EarlyPart = 1 / 6f;

    private const float MaxEarlySeconds = 0.35f;

    private readonly KaraokeChordScheduler _scheduler = new();
    private readonly SongTransport _transport;
    private int _picksPerBar;
    private IKaraokeContentChord? _chord;

    public ChordFollower(
        TirroKaraokeScrollingPlayback rows, KaraokeChordTracker tracker, KaraokeMicrophone microphone,
        SongTransport transport)
    {
        Rows = rows;
        Tracker = tracker;
        Microphone = microphone;
        _transport = transport;
        _scheduler.OnDidEnterChord = ListenFor;
        _transport.Jumping += () => Tracker.CurrentPlaythrough?.WithdrawChord();
        rows.ChordsChanged += Preview.Show;
        tracker.OnAcceptChord.AddListener(Accept);
        tracker.OnUpdateCompleteness.AddListener(Preview.ShowCompleteness);
        // It is raised once a frame until the chord is heard, so it is the clock of these two as well.
        tracker.OnUpdateCompleteness.AddListener(_ => CountTime());
        tracker.OnUpdateCompleteness.AddListener(_ => UpdateSecondsToStrum());
        tracker.Judge.StrumJudged.AddListener(CountStrum);
        microphone.ObstacleChanged += IgnoreUnheardChords;
    }

    /// <summary>Raised when the learner has played the expected chord.</summary>
    public event Action? Accepted;

    public ChordPreview Preview { get; } = new();

    public TirroKaraokeScrollingPlayback Rows { get; }

    public KaraokeChordTracker Tracker { get; }

    public KaraokeMicrophone Microphone { get; }

    /// <summary>The number of strings that are picked in a bar; 0 if the song is strummed. In picked songs, a strummed
    /// chord counts, too.</summary>
    public int PicksPerBar
    {
        set
        {
            _picksPerBar = value;
            Tracker.AcceptsPlucks = value > 0;
        }
    }

    /// <summary>The last chord that was due, whether the microphone could hear or not.</summary>
    public string LastChord { get; private set; } = "";

    /// <summary>Whether the learner should play now. In a rest or a pause, they may try something else.</summary>
    private bool IsChordDue => _chord?.Id is not null && _transport.Transport is { Transporting: true };

    /// <summary>Follows the chords of a song; null stops it.</summary>
    public void SetupChordScheduler(IKaraokeContent? content)
    {
        Rows.Content = content;
        _scheduler.Content = content;
    }

    /// <summary>Prepares for a song with the fingerings of the learner's tuning, and asks for the microphone if it is
    /// needed.</summary>
    public void Prepare(IStringInstrumentDefinition fingering)
    {
        Preview.Fingering = fingering;
        // The first call limits the notes that are listened for, the second provides the notes of each chord.
        Tracker.SetInstrument(fingering);
        Tracker.SetInstrumentDefinition(fingering);
        Microphone.RequestMicPermission();
    }

    /// <summary>Counts the chords of a song from zero.</summary>
    public void Begin(string songId)
    {
        LastChord = "";
        Tracker.Begin(songId);
        Microphone.IsSongTooLoud = false;
        Preview.Reset();
    }

    /// <summary>Listens for a chord that has begun. Chords that a jump skips are ignored.</summary>
    private void ListenFor(IKaraokeContentChord chord)
    {
        _chord = chord;
        if (chord.Id is null || _transport.IsJumping)
            return;
        LastChord = chord.Id;
        Tracker.RequiredPlucks = Math.Max(1, (int)MathF.Round(chord.Duration * _picksPerBar));
        Tracker.SetTargetChord(chord.Id, chord.Position);
        if (IsNearlyOver(chord))
            Tracker.CurrentPlaythrough?.ExcuseChord();
        IgnoreUnheardChords(Microphone.Obstacle);
        Microphone.IsSongTooLoud = Tracker.CurrentPlaythrough is { IsSongTooLoud: true };
        Preview.Pulse();
        // The chord can have been heard before: the song has jumped within it, or the learner comes back from another
        // page.
        if (Tracker.CurrentPlaythrough is { IsChordHeard: true })
            ShowAccepted();
    }

    /// <summary>Whether the song has jumped so near to the end of a chord that nobody could play it.</summary>
    private bool IsNearlyOver(IKaraokeContentChord chord)
    {
        var position = _transport.Transport?.Position - chord.Position;
        return position > MaxLateMeasures && position > chord.Duration - MinPlayableMeasures;
    }

    /// <summary>Counts a strum. In picked songs its faults mean nothing.</summary>
    private void CountStrum(StrumResult strum)
    {
        if (IsChordDue)
            Tracker.CurrentPlaythrough?.CountStrum(_picksPerBar > 0 ? new(StrumFault.None) : strum);
    }

    /// <summary>Counts a frame in which a chord is due and wasn't heard yet.</summary>
    private void CountTime()
    {
        if (IsChordDue)
            Tracker.CurrentPlaythrough?.CountTime(Stage.Running.Clock.Delta, Tracker.IsDrowned);
    }

    /// <summary>Updates until when a strum is meant for the current chord.</summary>
    private void UpdateSecondsToStrum()
    {
        if (_chord is not { } chord || _scheduler is not { Content: { } song, Transport: { } transport })
            return;
        var secondsPerMeasure = song.BeatsPerMeasure * 60 / transport.Tempo;
        var earlySeconds = Math.Min(MaxEarlySeconds, EarlyPart * chord.Duration * secondsPerMeasure);
        Tracker.SecondsToStrum =
            (chord.Position + chord.Duration - transport.Position) * secondsPerMeasure - earlySeconds;
    }

    /// <summary>Excuses the chords that were due since the microphone's last signal, if the learner can't be heard. A
    /// muted microphone is noticed late, so there may be several.</summary>
    private void IgnoreUnheardChords(HearingObstacle obstacle)
    {
        if (obstacle != HearingObstacle.None)
            Tracker.CurrentPlaythrough?.IgnoreMissedSince(Stage.Running.Microphone.LastSignalTime);
    }

    private void Accept()
    {
        ShowAccepted();
        Accepted?.Invoke();
    }

    private void ShowAccepted()
    {
        Rows.OnCorrectChordDetected();
        Preview.Accept();
    }
}
