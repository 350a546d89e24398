using Modules.Audio.Player;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;

namespace Modules.Content.Music;

/// <summary>Counts in before a song, with a click on each beat.</summary>
public sealed class CountInGenerator
{
    /// <summary>Clicks are scheduled this much earlier, and wait in the mixer for their beat.</summary>
    private const float BeatSoundTimeShiftSec = -0.08f;

    /// <summary>The player starts this much before the first click, so that this click can be scheduled ahead,
    /// too.</summary>
    private const float SongStartPlayingTimeShiftSec = -0.1f;

    private readonly TimeSignature _timeSignature;
    private readonly UnitConverterDelegate _timeToMeasures;
    private readonly int _totalBeatsToPlay;
    private readonly float _positionShiftMeasures;
    private readonly float _measureSeconds;
    private readonly float _countingStartSecond;

    private IAudioPlayer? _player;
    private PromiseToken? _seekToken;
    private Routine? _routine;
    private int _beatsPlayed;
    private float _startDelaySeconds;

    public CountInGenerator(
        TimeSignature timeSignature, IReadOnlyList<float> clock, int countingStartIndex, int songStartIndex,
        UnitConverterDelegate timeToMeasuresConverter, float timeMargin, float timeScale)
    {
        _timeSignature = timeSignature;
        _timeToMeasures = timeToMeasuresConverter;
        CurrentTimeMargin = timeMargin;
        CurrentTimeScale = timeScale;
        _totalBeatsToPlay = timeSignature.Beats * (songStartIndex - countingStartIndex);
        _positionShiftMeasures = -songStartIndex;
        _measureSeconds = clock[countingStartIndex + 1] - clock[countingStartIndex];
        _countingStartSecond = clock[countingStartIndex] + SongStartPlayingTimeShiftSec;
    }

    /// <summary>The player's time in seconds at which the song's clock starts.</summary>
    public float CurrentTimeMargin { get; set; }

    /// <summary>The speed of the recording relative to the song's tempo.</summary>
    public float CurrentTimeScale { get; set; }

    /// <summary>Whether the song is the metronome. Its count-in starts later, by the mixer's lookahead; recordings have
    /// that delay anyway.</summary>
    public bool HasOwnClock { get; set; }

    public bool IsActive { get; private set; }

    public Action<float>? OnUpdatePosition { get; set; }

    /// <summary>Called for each beat that clicks, counted from 1.</summary>
    public Action<int>? OnPlayBeatSound { get; set; }

    /// <summary>Called in place of <see cref="OnPlayBeatSound"/> for the weaker clicks of compound metres.</summary>
    public Action<int>? OnPlayBeatSecondarySound { get; set; }

    public Action? OnComplete { get; set; }

    public Action? OnCanceled { get; set; }

    /// <summary>The position in measures, negative until the song begins.</summary>
    public float Position => _positionShiftMeasures
        + (_routine is null || _player is null ? 0
            : _timeToMeasures((_player.CurrentTime - CurrentTimeMargin) * CurrentTimeScale));

    /// <summary>The player's time at which the count-in starts, in seconds.</summary>
    private float StartSecond => CurrentTimeMargin + _countingStartSecond / CurrentTimeScale - _startDelaySeconds;

    /// <summary>The time from now to a beat, in seconds of the player. Beats count from 1.</summary>
    public float SecondsUntil(int beat)
    {
        var bars = (beat - 1f) / _timeSignature.Beats;
        var second = _countingStartSecond - SongStartPlayingTimeShiftSec + bars * _measureSeconds;
        return CurrentTimeMargin + second / CurrentTimeScale - (_routine is null ? StartSecond : _player!.CurrentTime);
    }

    /// <summary>Makes the count-in active while its recording still loads. <see cref="Start"/> follows.</summary>
    public void Prepare() => IsActive = true;

    /// <summary>Moves the player to the count-in, plays, and clicks on each beat.</summary>
    public void Start(IAudioPlayer audioPlayer)
    {
        Cleanup();
        _player = audioPlayer;
        _beatsPlayed = 0;
        IsActive = true;
        PromiseToken token = new();
        _seekToken = token;
        _startDelaySeconds = HasOwnClock
            ? Math.Max(0, (float)Stage.Running.Mixer.LookaheadSeconds + SongStartPlayingTimeShiftSec) : 0;
        var seek = audioPlayer.SeekTimeAsync(StartSecond, token);
        seek.Then(() =>
        {
            if (_seekToken != token)
                return;
            _seekToken = null;
            audioPlayer.Play();
            // The next frame may be too late for the first beat.
            if (_beatsPlayed < _totalBeatsToPlay)
                PlayBeat(_beatsPlayed++);
            _routine = CoroutineHost.StartCoroutine(CountBeats());
        });
        seek.Catch(_ => Cancel());
    }

    /// <summary>Ends the count-in, and pauses the player.</summary>
    public void Cancel()
    {
        IsActive = false;
        Cleanup();
        _player?.Pause();
        OnCanceled?.Invoke();
    }

    /// <summary>Stops counting without an event, and leaves the player as it is.</summary>
    public void Cleanup()
    {
        _seekToken?.Cancel();
        _seekToken = null;
        _routine?.Stop();
        _routine = null;
    }

    private IEnumerator<Wait> CountBeats()
    {
        yield return Wait.NextFrame;
        while (Position < 0)
        {
            OnUpdatePosition?.Invoke(Position);
            // Uses the time instead of the position, since an output device may start with a delay.
            var lead = Math.Max(-BeatSoundTimeShiftSec, Stage.Running.Mixer.LookaheadSeconds);
            if (_beatsPlayed < _totalBeatsToPlay && SecondsUntil(_beatsPlayed + 1) <= lead)
                PlayBeat(_beatsPlayed++);
            yield return Wait.NextFrame;
        }

        IsActive = false;
        OnComplete?.Invoke();
    }

    /// <summary>Plays a beat. Compound metres click on their groups, and on every beat of the second half.</summary>
    private void PlayBeat(int beat)
    {
        if (!_timeSignature.IsCompound || _timeSignature.GetBeatPattern(beat) != BeatEmphasisType.Weak)
            OnPlayBeatSound?.Invoke(beat + 1);
        else if (beat + 1 > _timeSignature.Beats / 2)
            OnPlayBeatSecondarySound?.Invoke(beat + 1);
    }
}
