/*
 * Checks the packaged song catalogue against the files beside it, so that no entry points to a
 * structure or recording that isn't there.
 */
using Backend;

namespace Tirro.Tests.Music;

public sealed class SongFileTests
{
    [Fact]
    public void EverySongOfTheCatalogueHasItsRecordingsAndItsStructure()
    {
        var songs = Path.Combine(Folders.Packaged, "songs");
        var catalogue = JsonNode.Parse(File.ReadAllText(Path.Combine(songs, "catalog.json")));
        Assert.NotEmpty(catalogue["songs"].Items);
        // Each item is an object whose member values are the songs; the member names aren't
        // needed.
        foreach (var (_, song) in catalogue["songs"].Items.SelectMany(static entry => entry.Members))
        {
            Assert.True(File.Exists(Path.Combine(songs, song["structureUrl"].AsText)));
            Assert.All(song["audio"]["streams"].Items, stream =>
            {
                var (host, url) = ($"https://{CloudHosts.Content}/", stream["url"].AsText);
                Assert.StartsWith(host, url);
                // Without the host the address is a path in the package: songs/a.ogg for one
                // ending in /songs/a.ogg.
                Assert.True(File.Exists(Path.Combine(Folders.Packaged, url[host.Length..])), url);
            });
        }
    }
}
