namespace Modules.Content.Music
{
    /// <summary>A recording failed to load, or loading was cancelled.</summary>
    public sealed class AudioLoadException(bool canceled, string message) : Exception(message)
    {
        public AudioLoadException(string message) : this(false, message) { }

        public bool Canceled { get; set; } = canceled;

        internal static AudioLoadException ByCaller() => new(true, "Loading was canceled");
    }
}

namespace Modules.Audio.Player
{
    /// <summary>Thrown by the player if it can't open a recording.</summary>
    public sealed class AudioPlayerLoadException(string message) : Exception(message);
}
