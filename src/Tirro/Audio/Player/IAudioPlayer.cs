using Orvo.Core.Extensions.Promise;

namespace Modules.Audio.Player;

/// Plays one recording at a time. Times are seconds of the recording.
public interface IAudioPlayer
{
    /// Tells the listener of every change of the state.
    void Init(Action<StateValue> onAudioPlayerStateChanged);

    void Play();

    void Pause();

    /// Closes what is open.
    void Cleanup();

    float CurrentTime { get; }

    float CurrentDuration { get; }

    /// Resolves when it could be played.
    Promise<IAudioPlayer> LoadSong(string url, PromiseToken token);

    void SeekTime(float time);

    /// Resolves when the place is found.
    Promise SeekTimeAsync(float time);

    Promise SeekTimeAsync(float time, PromiseToken token);

    SoundSource? CountInSound { get; }

    /// For the beats between the main ones.
    SoundSource? CountInSoundSecondary { get; }

    StateValue State { get; }

    float Volume { get; set; }

    /// The listener hears no more; songs come and go, while the player stays.
    void Release(Action<StateValue> onAudioPlayerStateChanged);
}
