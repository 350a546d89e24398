using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;

namespace Modules.Audio.Player;

/// <summary>A metronome that follows the bars of a song, with its own clock.</summary>
public sealed class MetronomePlayer : Behaviour, IAudioPlayer, IClockPlayer
{
    /// <summary>Clicks are scheduled this much earlier, and wait in the mixer for their beat.</summary>
    private const float BeatSoundTimeShiftSec = -0.08f;

    private const float LoadingSeconds = 0.3f;
    private const float RoundingTolerance = 0.001f;

    private static readonly UnitConverterDelegate Identity = static value => value;

    private UnitConverterDelegate _measuresToSeconds = Identity;
    private UnitConverterDelegate _secondsToMeasures = Identity;
    private TimeSignature _baseTimeSignature = new(4, 4, 0);
    private TimeSignature[] _measuresTimeSignatures = [];

    /// <summary>The length of a measure in the song's own tempo.</summary>
    private float _measureSeconds = 1;
    private float _songStartMeasure;
    private float _songStartSeconds;
    private float _durationSeconds;
    private double _time;
    private bool _isPlaying;
    private Routine? _clicks;

    /// <summary>The click for the first beat of a bar.</summary>
    public required SoundSource Metronome1 { get; init; }

    /// <summary>The click for the first beat of a group.</summary>
    public required SoundSource Metronome2 { get; init; }

    /// <summary>The click for weak beats; null keeps them silent.</summary>
    public SoundSource? Metronome3 { get; init; }

    public AudioPlayerStateChangedEvent StateChanged { get; init; } = [];

    public SoundSource? CountInSound { get; init; }

    public SoundSource? CountInSoundSecondary => Metronome3;

    public float CurrentTime => (float)_time;

    /// <summary>The song's duration in measures, and not in seconds as for recordings.</summary>
    public float CurrentDuration { get; private set; }

    /// <summary>The player's time in seconds at which the song's clock starts.</summary>
    public float CurrentTimeMargin { get; set; }

    /// <summary>The speed relative to the song's tempo.</summary>
    public float CurrentTimeScale { get; set; } = 1;

    public StateValue State => _isPlaying ? StateValue.Playing : StateValue.ReadyToPlay;

    public float Volume
    {
        get => Metronome1.Volume;
        set
        {
            Metronome1.Volume = Metronome2.Volume = value;
            Metronome3?.Volume = value;
        }
    }

    /// <summary>The position from the start of the song, in measures.</summary>
    public float Position =>
        (_isPlaying ? _secondsToMeasures((CurrentTime - CurrentTimeMargin) * CurrentTimeScale) : 0)
        - _songStartMeasure;

    /// <summary>The index of the current measure. During the count-in it is negative, and 0 in the last measure before
    /// the song.</summary>
    public int CurrentMeasure => (int)Position;

    /// <summary>The position within the current measure, from 0 to 1.</summary>
    public float PositionInMeasure => _isPlaying ? Position - CurrentMeasure : 0;

    /// <summary>The index of the beat in the current measure.</summary>
    public int CurrentBeatInMeasure => (int)(PositionInMeasure * CurrentTimeSignature.Beats);

    public TimeSignature CurrentTimeSignature =>
        CurrentMeasure is >= 0 and var measure && measure < _measuresTimeSignatures.Length
            ? _measuresTimeSignatures[measure] : _baseTimeSignature;

    public void InitClock(
        float duration, TimeSignature timeSignature, SongStructure songStructure, IReadOnlyList<float> clock,
        int countingStartIndex, int songStartIndex, UnitConverterDelegate measuresToSecondsConverter,
        UnitConverterDelegate secondsToMeasuresConverter, float timeMargin, float timeScale)
    {
        CurrentDuration = duration;
        _baseTimeSignature = timeSignature;
        _songStartMeasure = songStartIndex;
        _measuresToSeconds = measuresToSecondsConverter;
        _secondsToMeasures = secondsToMeasuresConverter;
        CurrentTimeMargin = timeMargin;
        CurrentTimeScale = timeScale;
        _measureSeconds = clock[countingStartIndex + 1] - clock[countingStartIndex];
        // A time signature within the song applies only to its own bar.
        _measuresTimeSignatures = [.. songStructure.Structure.Skip(songStartIndex).Select(
            bar => FindMetre(bar) is { } metre ? new TimeSignature(metre) : timeSignature)];
    }

    public void UpdateStream(SongStreamVersion streamVersion, float margin, float scale)
    {
        CurrentTimeMargin = margin;
        CurrentTimeScale = scale;
    }

    public void Init(Action<StateValue> onAudioPlayerStateChanged) =>
        StateChanged.AddListener(onAudioPlayerStateChanged);

    public void Release(Action<StateValue> onAudioPlayerStateChanged) =>
        StateChanged.RemoveListener(onAudioPlayerStateChanged);

    public void Play()
    {
        _isPlaying = true;
        _songStartSeconds = _measuresToSeconds(_songStartMeasure) / CurrentTimeScale;
        _durationSeconds = _measuresToSeconds(CurrentDuration) / CurrentTimeScale;
        _clicks?.Stop();
        _clicks = StartRoutine(PlayClicks());
    }

    public void Pause()
    {
        _isPlaying = false;
        _clicks?.Stop();
    }

    public void Cleanup()
    {
        Pause();
        _time = 0;
    }

    /// <summary>Resolves after a moment, as with a recording, although nothing is loaded.</summary>
    public Promise<IAudioPlayer> LoadSong(string url, PromiseToken token)
    {
        PendingLoad<IAudioPlayer> load = new(token);
        CoroutineHost.InvokeDelayed(LoadingSeconds, () => load.Promise.TryResolve(this));
        return load.Promise;
    }

    /// <summary>Moves to a time. Playing starts again, since the clicks would still wait for their former
    /// beat.</summary>
    public void SeekTime(float time)
    {
        _time = time;
        if (_isPlaying)
            Play();
    }

    public Promise SeekTimeAsync(float time) => SeekTimeAsync(time, new());

    public Promise SeekTimeAsync(float time, PromiseToken token)
    {
        SeekTime(time);
        return Promise.Resolved();
    }

    protected override void UpdateStep()
    {
        if (_isPlaying && CurrentTime - _songStartSeconds < _durationSeconds)
            _time += Stage.Running.Clock.Delta;
    }

    private static string? FindMetre(SongStructure.Bar bar) =>
        Array.FindLast(bar.Elements, static e => e.Type == SongStructure.ElementType.TimeSignature)?.Content;

    private IEnumerator<Wait> PlayClicks()
    {
        while (Position < CurrentDuration)
        {
            var leadSeconds = Math.Max(-BeatSoundTimeShiftSec, (float)Stage.Running.Mixer.LookaheadSeconds);
            var beats = CurrentTimeSignature.Beats;
            // Rounding must not repeat the last beat.
            var nextBeat = Math.Max(0, MathF.Floor(Position * beats + RoundingTolerance) + 1);
            while (Position <= nextBeat / beats - leadSeconds / (_measureSeconds / CurrentTimeScale))
                yield return Wait.NextFrame;
            ChooseClick(CurrentTimeSignature.GetBeatPattern((int)nextBeat))?.PlayIn(SecondsUntil(nextBeat / beats));
            while (Position <= nextBeat / beats)
                yield return Wait.NextFrame;
        }

        StateChanged.Raise(StateValue.Finished);
    }

    private float SecondsUntil(float position) =>
        _measuresToSeconds(_songStartMeasure + position) / CurrentTimeScale + CurrentTimeMargin - CurrentTime;

    private SoundSource? ChooseClick(BeatEmphasisType emphasis) => emphasis switch
    {
        BeatEmphasisType.Strong => Metronome1,
        BeatEmphasisType.Accented => Metronome2,
        _ => Metronome3,
    };
}
