/*
 * Builds the scene object that plays songs: a media player serves the recordings, click sources
 * serve the metronome, and a combined player on the root refers to both.
 */
namespace Modules.Audio.Player;

/// <summary>The application's player of songs, put together.</summary>
internal static class SongPlayer
{
    public static SceneObject Build()
    {
        MediaPlayer media = new();
        var (countIn, accent) = (Click("count-in"), Click("accent"));
        var (second, plain) = (Click("second-accent"), Click("plain"));
        // The same count-in source goes to both players and to the combined one, so a change to it
        // affects all three.
        AudioPlayer recordings = new() { MediaPlayer = media, CountInSound = countIn };
        MetronomePlayer metronome = new()
        {
            Metronome1 = accent, Metronome2 = second, Metronome3 = plain, CountInSound = countIn,
        };
        SceneObject player = new("Song player")
        {
            // The first player on this object is the one that is used.
            new MetronomeAudioPlayer { AudioPlayer = recordings, MetronomePlayer = metronome, CountInSound = countIn },
            new SceneObject("Recordings") { media, recordings }, new SceneObject("Metronome") { metronome },
        };
        // Until here the sources are only referenced by the players. This puts each into the
        // scene, once.
        foreach (var click in new[] { countIn, accent, second, plain })
            player.Add(new SceneObject("Click") { click });
        return player;
    }

    private static SoundSource Click(string name) => new() { Clip = PackagedSounds.Get("clicks/" + name) };
}
