/*
 * Opens the whole application and checks that the song catalogue, the search index and the music
 * engine become available through the service manager.
 */
using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;

namespace Audio.Tests;

public sealed class MusicServiceTests : ApplicationTest
{
    [Fact]
    public void TheApplicationLoadsItsSongCatalogue()
    {
        Open();
        var service = Wait(ServiceManager.DependOnAsync<IMusicContentService>(typeof(MusicServiceTests)));
        Assert.Equal(3, service.SongCatalog?.Songs.Count);
        var index = Wait(ServiceManager.DependOnAsync<MusicContentIndex>(typeof(MusicServiceTests)));
        // The index may be handed out before it is filled, so the test waits for its content.
        Host.WaitUntil(() => index.SongsByChord("F").Count == 1);
        Assert.NotNull(Wait(ServiceManager.DependOnAsync<MusicEngine>(typeof(MusicServiceTests))));
    }
}
