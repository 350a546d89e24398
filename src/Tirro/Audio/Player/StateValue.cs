namespace Modules.Audio.Player;

/// <summary>The states of a player.</summary>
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

/// <summary>An event with the new state of a player.</summary>
public sealed class AudioPlayerStateChangedEvent : SceneEvent<StateValue>;
