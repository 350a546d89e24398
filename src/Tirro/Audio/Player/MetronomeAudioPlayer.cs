using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;

namespace Modules.Audio.Player;

/// <summary>Plays either a recording or the metronome, depending on the song's version.</summary>
public sealed class MetronomeAudioPlayer : Behaviour, IAudioPlayer, IClockPlayer
{
    private IAudioPlayer? _active;

    public required AudioPlayer AudioPlayer { get; init; }

    public required MetronomePlayer MetronomePlayer { get; init; }

    public SoundSource? CountInSound { get; init; }

    public SoundSource? CountInSoundSecondary => MetronomePlayer.Metronome3;

    public float CurrentTime => Active.CurrentTime;

    public float CurrentDuration => Active.CurrentDuration;

    public StateValue State => Active.State;

    public float Volume
    {
        get => Active.Volume;
        set => Active.Volume = value;
    }

    private IAudioPlayer Active => _active ?? throw new InvalidOperationException("No recording has been chosen yet.");

    public void UpdateStream(SongStreamVersion streamVersion, float margin, float scale)
    {
        _active = streamVersion == SongStreamVersion.Metronome ? MetronomePlayer : AudioPlayer;
        if (streamVersion == SongStreamVersion.Metronome)
            MetronomePlayer.UpdateStream(streamVersion, margin, scale);
    }

    public void InitClock(
        float duration, TimeSignature timeSignature, SongStructure songStructure, IReadOnlyList<float> clock,
        int countingStartIndex, int songStartIndex, UnitConverterDelegate measuresToSecondsConverter,
        UnitConverterDelegate secondsToMeasuresConverter, float timeMargin, float timeScale) =>
        MetronomePlayer.InitClock(
            duration, timeSignature, songStructure, clock, countingStartIndex, songStartIndex,
            measuresToSecondsConverter, secondsToMeasuresConverter, timeMargin, timeScale);

    public void Init(Action<StateValue> onAudioPlayerStateChanged)
    {
        AudioPlayer.Init(onAudioPlayerStateChanged);
        MetronomePlayer.Init(onAudioPlayerStateChanged);
    }

    public void Release(Action<StateValue> onAudioPlayerStateChanged)
    {
        AudioPlayer.Release(onAudioPlayerStateChanged);
        MetronomePlayer.Release(onAudioPlayerStateChanged);
    }

    public void Play() => Active.Play();

    public void Pause() => Active.Pause();

    public void Cleanup() => _active?.Cleanup();

    public Promise<IAudioPlayer> LoadSong(string url, PromiseToken token) => Active.LoadSong(url, token);

    public void SeekTime(float time) => Active.SeekTime(time);

    public Promise SeekTimeAsync(float time) => Active.SeekTimeAsync(time);

    public Promise SeekTimeAsync(float time, PromiseToken token) => Active.SeekTimeAsync(time, token);
}
