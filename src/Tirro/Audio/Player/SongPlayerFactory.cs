/*
 * Assembles the object tree for song playback. The click sources and the media player are made
 * first, then handed to the recording and metronome players, which the combined player on the root
 * refers to in turn.
 */
namespace Modules.Audio.Player;

/// <summary>Builds the player of songs, with its recordings, its metronome and the clicks.</summary>
internal static class SongPlayerFactory
{
    public static SceneObject Build()
    {
        MediaPlayer media = new();
        var (countIn, accent) = (CreateClick("count-in"), CreateClick("accent"));
        var (second, plain) = (CreateClick("second-accent"), CreateClick("plain"));
        AudioPlayer recordings = new() { MediaPlayer = media, CountInSound = countIn };
        MetronomePlayer metronome = new()
        {
            Metronome1 = accent, Metronome2 = second, Metronome3 = plain, CountInSound = countIn,
        };
        SceneObject player = new("Song player")
        {
            // The engine uses the first player on this object.
            new MetronomeAudioPlayer { AudioPlayer = recordings, MetronomePlayer = metronome, CountInSound = countIn },
            new SceneObject("Recordings") { media, recordings }, new SceneObject("Metronome") { metronome },
        };
        // The count-in source is listed once, although three players share it.
        foreach (var click in new[] { countIn, accent, second, plain })
            player.Add(new SceneObject("Click") { click });
        return player;
    }

    /// <summary>
    /// Each call makes a new source, so a click that several players share must be created once and
    /// passed around.
    /// </summary>
    private static SoundSource CreateClick(string name) => new() { Clip = PackagedSounds.Get("clicks/" + name) };
}
