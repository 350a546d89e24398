namespace Modules.Audio.Player;

/// What a player of songs is doing.
public enum StateValue
{
    Initial,
    ReadyToPlay,
    Playing,
    Paused,
    Finished,
    Loading,
    Error,
}

public sealed class AudioPlayerStateChangedEvent : SceneEvent<StateValue>;
