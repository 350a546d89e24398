using Orvo.Core.Extensions.Promise;

namespace Modules.Audio.Player;

/// <summary>Plays one recording at a time. Times are in seconds of the recording.</summary>
public interface IAudioPlayer
{
    /// <summary>Adds a handler for changes of the state.</summary>
    void Init(Action<StateValue> onAudioPlayerStateChanged);

    void Play();

    void Pause();

    /// <summary>Closes the open recording.</summary>
    void Cleanup();

    float CurrentTime { get; }

    float CurrentDuration { get; }

    /// <summary>Opens a recording, and resolves when it can be played.</summary>
    Promise<IAudioPlayer> LoadSong(string url, PromiseToken token);

    void SeekTime(float time);

    /// <summary>Moves to a time, and resolves when that is reached.</summary>
    Promise SeekTimeAsync(float time);

    Promise SeekTimeAsync(float time, PromiseToken token);

    /// <summary>The click of the count-in.</summary>
    SoundSource? CountInSound { get; }

    /// <summary>The click of the count-in for weak beats.</summary>
    SoundSource? CountInSoundSecondary { get; }

    StateValue State { get; }

    float Volume { get; set; }

    /// <summary>Removes a handler, since the player outlives the songs.</summary>
    void Release(Action<StateValue> onAudioPlayerStateChanged);
}
