/*
 * Shows two version switches, one for a song with band and practice streams and one for an
 * exercise without a band. Build creates the switches, and Begin fills them once the scene has
 * started, each with its streams and the version selected at first.
 */
using Modules.Content.Music;
using Tirro.PlayAlong;
using static Gallery.Parts;

namespace Gallery;

/// <summary>The versions of a song with a band, and of one with only a practice recording.</summary>
public static class VersionsScene
{
    public static SceneObject Build()
    {
        var (band, practice) = (VersionSwitch.Build(static _ => { }), VersionSwitch.Build(static _ => { }));
        return new("Versions")
        {
            new Canvas(), PageFrame.Background(), Text("Versions", "Heading 2", 20, 24),
            new SceneObject("Song") { At(20, 100, 372, 40), band },
            new SceneObject("Exercise") { At(20, 200, 372, 40), practice },
            new StartAction { OnStart = Begin },
        };

        void Begin()
        {
            band.Init(
                Streams(
                    SongStreamVersion.BandFull, SongStreamVersion.BandNoVocals, SongStreamVersion.PracticeFull,
                    SongStreamVersion.Metronome),
                SongStreamVersion.BandFull);
            practice.Init(
                Streams(SongStreamVersion.PracticeFull, SongStreamVersion.Metronome), SongStreamVersion.Metronome);
        }
    }

    /// <summary>
    /// The sequence is lazy, so each pass makes new recordings; as records, those with the same
    /// version are equal.
    /// </summary>
    private static IEnumerable<ISongStream> Streams(params IEnumerable<SongStreamVersion> versions) =>
        versions.Select(static version => new Recording(version));

    /// <summary>
    /// Only the version differs between recordings; speed, tempo, address and margin are fixed.
    /// </summary>
    private sealed record Recording(SongStreamVersion SongStreamVersion) : ISongStream
    {
        public float Speed => 1;

        public int Tempo => 100;

        public string Url => "";

        public float Margin => 0;
    }
}
