namespace Modules.Audio.Player;

/// <summary>What a player of songs is doing.</summary>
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
