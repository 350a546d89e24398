/*
 * Lets callers use one player for both kinds of song version. UpdateStream chooses the active
 * player, and playback, seeking, loading and volume then go to it. It has to be called first:
 * until then these members throw, while Cleanup does nothing. The clock and the state handlers
 * don't depend on the choice, and can be set before it.
 */
using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;
using Orvo.Music;

namespace Modules.Audio.Player;

/// <summary>Plays either a recording or the metronome, depending on the song's version.</summary>
public sealed class MetronomeAudioPlayer : Behaviour, IAudioPlayer, IClockPlayer
{
    private IAudioPlayer? _activePlayer;

    public required AudioPlayer AudioPlayer { get; init; }

    public required MetronomePlayer MetronomePlayer { get; init; }

    public SoundSource? CountInSound { get; init; }

    public SoundSource? CountInSoundSecondary => MetronomePlayer.Metronome3;

    public float CurrentTime => ActivePlayer.CurrentTime;

    /// <summary>
    /// In seconds for a recording, but in measures for the metronome.
    /// </summary>
    public float CurrentDuration => ActivePlayer.CurrentDuration;

    /// <summary>
    /// The metronome reports only Playing or ReadyToPlay here; its end arrives solely as a Finished
    /// event to the handlers.
    /// </summary>
    public StateValue State => ActivePlayer.State;

    public float Volume
    {
        get => ActivePlayer.Volume;
        set => ActivePlayer.Volume = value;
    }

    private IAudioPlayer ActivePlayer =>
        _activePlayer ?? throw new InvalidOperationException("No recording has been chosen yet.");

    public void UpdateStream(SongStreamVersion streamVersion, float margin, float scale)
    {
        _activePlayer = streamVersion == SongStreamVersion.Metronome ? MetronomePlayer : AudioPlayer;
        // Only the metronome takes the margin and speed from this call; for a recording they are
        // ignored.
        if (streamVersion == SongStreamVersion.Metronome)
            MetronomePlayer.UpdateStream(streamVersion, margin, scale);
    }

    /// <summary>
    /// Goes to the metronome even while a recording is active, so that its bars are known if the
    /// version changes.
    /// </summary>
    public void InitClock(
        float duration, TimeSignature timeSignature, SongStructure songStructure, IReadOnlyList<float> clock,
        int countingStartIndex, int songStartIndex, UnitConverterDelegate measuresToSecondsConverter,
        UnitConverterDelegate secondsToMeasuresConverter, float timeMargin, float timeScale) =>
        MetronomePlayer.InitClock(
            duration, timeSignature, songStructure, clock, countingStartIndex, songStartIndex,
            measuresToSecondsConverter, secondsToMeasuresConverter, timeMargin, timeScale);

    public void Init(Action<StateValue> onAudioPlayerStateChanged)
    {
        // Both players get the handler, so it keeps working when UpdateStream switches between
        // them. Release must therefore remove it from both.
        AudioPlayer.Init(onAudioPlayerStateChanged);
        MetronomePlayer.Init(onAudioPlayerStateChanged);
    }

    public void Release(Action<StateValue> onAudioPlayerStateChanged)
    {
        AudioPlayer.Release(onAudioPlayerStateChanged);
        MetronomePlayer.Release(onAudioPlayerStateChanged);
    }

    public void Play() => ActivePlayer.Play();

    public void Pause() => ActivePlayer.Pause();

    public void Cleanup() => _activePlayer?.Cleanup();

    /// <summary>
    /// The metronome ignores the URL and resolves after 0.3 seconds.
    /// </summary>
    public Promise<IAudioPlayer> LoadSong(string url, PromiseToken token) => ActivePlayer.LoadSong(url, token);

    public void SeekTime(float time) => ActivePlayer.SeekTime(time);

    public Promise SeekTimeAsync(float time) => ActivePlayer.SeekTimeAsync(time);

    /// <summary>
    /// A recording resolves when its seek has ended, the metronome at once.
    /// </summary>
    public Promise SeekTimeAsync(float time, PromiseToken token) => ActivePlayer.SeekTimeAsync(time, token);
}
