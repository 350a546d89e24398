using Orvo.Core.Extensions.Promise;

namespace Modules.Audio.Player;

/// <summary>Plays one recording at a time. Times are seconds of the recording.</summary>
public interface IAudioPlayer
{
    /// <summary>Tells the listener of every change of the state.</summary>
    void Init(Action<StateValue> onAudioPlayerStateChanged);

    void Play();

    void Pause();

    /// <summary>Closes what is open.</summary>
    void Cleanup();

    float CurrentTime { get; }

    float CurrentDuration { get; }

    /// <summary>Resolves when it could be played.</summary>
    Promise<IAudioPlayer> LoadSong(string url, PromiseToken token);

    void SeekTime(float time);

    /// <summary>Resolves when the place is found.</summary>
    Promise SeekTimeAsync(float time);

    Promise SeekTimeAsync(float time, PromiseToken token);

    SoundSource? CountInSound { get; }

    /// <summary>For the beats between the main ones.</summary>
    SoundSource? CountInSoundSecondary { get; }

    StateValue State { get; }

    float Volume { get; set; }

    /// <summary>The listener hears no more; songs come and go, while the player stays.</summary>
    void Release(Action<StateValue> onAudioPlayerStateChanged);
}
