/*
 * Decides whether a song is featured by loading the Songs tab's JSON and the music index, then
 * looking the song up under the keyword of each category in the featured list.
 */
using Modules.Content.Search;
using Modules.Init;
using Orvo.Remoting.Storage;

namespace Tirro.Challenge;

/// <summary>Tells which songs the Songs tab features.</summary>
internal static class FeaturedSongs
{
    public static async Task<bool> Contains(string songId, IAssetProvider pageAssets)
    {
        var page = await pageAssets.Json("play.json");
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(DailyChallengeManager));
        // Without a matching list or category the result is false.
        return page["content"].Items
            // "play_page_item_4" is the list of featured songs.
            .Where(static item => item["type"].AsText == "horizontal_list" && item["id"].AsText == "play_page_item_4")
            .SelectMany(static list => list["content"].Items)
            .Any(category => index.SongsByKeyword(category["id"].AsText).Contains(songId));
    }
}
