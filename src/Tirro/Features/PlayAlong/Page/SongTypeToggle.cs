/*
 * Fills the slot with a row of segments, one for each entry of a fixed table whose version occurs
 * among the song's streams, and reports the version of a chosen segment to the callback. Each call
 * to Init replaces the row.
 */
using Modules.Content.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// Chooses what of a song is heard, among the recordings that it has.
internal sealed class SongTypeToggle(SceneObject slot, Action<SongStreamVersion> changed)
{
    private static readonly (SongStreamVersion Version, string Title, string Icon)[] Types =
    [
        (SongStreamVersion.BandFull, "Band", "songs"), (SongStreamVersion.BandNoVocals, "No vocals", "ukulele"),
        (SongStreamVersion.PracticeFull, "Practice", "headphones"),
        (SongStreamVersion.PracticeNoGuitars, "No guitars", "ukulele"),
        (SongStreamVersion.PracticeNoUkukeles, "No ukulele", "ukulele"),
        (SongStreamVersion.Metronome, "Click", "metronome"),
    ];

    private SceneObject? _choices;

    public SceneObject Object => slot;

    public void Init(IReadOnlyList<ISongStream> streams, SongStreamVersion preference)
    {
        _choices?.Destroy();
        var offered = Array.FindAll(Types, type => streams.Any(stream => stream.SongStreamVersion == type.Version));
        // The index counts within the filtered array: if only BandFull and Metronome are offered,
        // 1 means Metronome. FindIndex gives -1 if the preferred version isn't offered.
        _choices = Segments.Build(
            [.. offered.Select(static type => type.Title)],
            Array.FindIndex(offered, type => type.Version == preference),
            index => changed(offered[index].Version), RectNode.Fill());
        slot.Add(_choices);
    }
}
