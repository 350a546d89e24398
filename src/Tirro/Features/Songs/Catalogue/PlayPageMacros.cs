using Modules.Content.Music;
using Modules.Content.Search;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Songs;

/// <summary>Fills the songs page with what depends on the learner. The page's JSON document only names such rows, like
/// "new_songs" or "favorite_songs"; a macro replaces each name by the cards.</summary>
internal sealed class PlayPageMacros(
    MusicContentIndex index, IMusicContentService service, IReadOnlyList<JsonNode> allSongs,
    PlayPageMacros.LearnerData learner)
{
    private const int RowHeight = 172;
    private const int ListsHeight = 108;

    /// <summary>The macros by their names in the document.</summary>
    public IReadOnlyDictionary<string, JsonMacroExpand.Macro> Table => new Dictionary<string, JsonMacroExpand.Macro>
    {
        ["new_songs"] = NewSongsMacro, ["favorite_songs"] = FavoriteSongsMacro,
        ["recently_played"] = RecentlyPlayedMacro, ["all_songs"] = AllSongsMacro, ["hidden_songs"] = HiddenSongsMacro,
        ["self_assessment_songs"] = SelfAssessmentMacro, ["playlists"] = PlaylistsMacro,
    };

    /// <summary>The learner's data on which the rows depend.</summary>
    internal sealed record LearnerData(
        MySongData MySongs, ContentVisitData Visits, IAssocable<string, SongSelfAssessmentEvent> Ratings)
    {
        /// <summary>Selects the data from the model. It leaves out which page was rendered last, since that changes
        /// often and no row depends on it.</summary>
        public static LearnerData Of(TirroModel model) => new(
            model.MySongs, model.ContentVisits with { RenderedUrl = "" },
            model.ProgressionData.SongSelfAssessmentEvents);
    }

    private IEnumerable<JsonNode> NewSongsMacro(JsonNode item)
    {
        string[] songs = [.. index.SongsByKeyword("new").Except(learner.MySongs.HiddenSongs)];
        var cards = CreateCards(songs.Where(song => learner.Visits.GetSongVisitState(song) < ContentState.Visited));
        return cards.Count > 0
            ? CreateRow(item, "new_songs", BuildLink("New songs", songs), cards, isNew: true) : [];
    }

    private IEnumerable<JsonNode> FavoriteSongsMacro(JsonNode item)
    {
        return learner.MySongs.Favourites.Count > 0
            ? CreateRow(item, "favorite_songs", "play/favorites", CreateCards(learner.MySongs.FavouriteSongs)) : [];
    }

    /// <summary>Creates a row of the songs that were played last. Its link leads to all that were ever played, in the
    /// same order.</summary>
    private IEnumerable<JsonNode> RecentlyPlayedMacro(JsonNode item)
    {
        string[] songs = [.. learner.MySongs.RecentlyPlayed.Where(IsShown).Distinct()];
        var cards = CreateCards(songs.Take(new MacroItem(item).Limit ?? songs.Length));
        return cards.Count > 0 ? CreateRow(item, "recently_played", BuildLink("Jump back in", songs), cards) : [];
    }

    private IEnumerable<JsonNode> AllSongsMacro(JsonNode item)
    {
        var hidden = learner.MySongs.HiddenSongs.ToHashSet();
        return hidden.Count > 0 ? allSongs.Where(card => !hidden.Contains(card["id"].AsText)) : allSongs;
    }

    private IEnumerable<JsonNode> HiddenSongsMacro(JsonNode item)
    {
        if (learner.MySongs.HiddenSongs.Exists(service.IsOffered))
        {
            yield return new HiddenSongsItem(
                FormatCount(learner.MySongs.HiddenSongs), "play/?heading=Hidden songs&showHidden=true&m=minimized")
            {
                Id = "hidden_songs",
            }.ToJson();
        }
    }

    private IEnumerable<JsonNode> SelfAssessmentMacro(JsonNode item)
    {
        var songs = learner.Ratings.Values.Where(rating => IsShown(rating.songId))
            .OrderByDescending(static rating => rating.Timestamp)
            .ToLookup(static rating => $"{rating.starAmount}", static rating => rating.songId);
        if (songs.Count == 0)
            yield break;
        yield return new HeadingItem(new MacroItem(item).Title ?? "") { Id = "rated_title", Section = "rated" }.ToJson();
        yield return new RatedSongsItem
        {
            Id = "self_assessment_songs",
            Section = "rated",
            ByStars = JsonNode.Object(songs.Select(static group => (group.Key, group.ToJsonArray()))),
        }.ToJson();
    }

    /// <summary>Creates a row of all playlists, with the last modified first.</summary>
    private IEnumerable<JsonNode> PlaylistsMacro(JsonNode item)
    {
        var lists = new PlaylistContent(learner.MySongs.Playlists).Playlists.ToArray();
        if (lists.Length == 0)
            yield break;
        yield return new HeadingItem(new MacroItem(item).Title ?? "", "play/playlists")
        {
            Id = "playlists_title",
            Section = "playlists",
        }.ToJson();
        yield return new HorizontalListItem
        {
            Id = "playlists",
            Height = ListsHeight,
            Section = "playlists",
            Content = lists.Select(list => CreatePlaylistCard(list.Key, list.Value)).ToJsonArray(),
        }.ToJson();
    }

    private JsonNode CreatePlaylistCard(string id, PlaylistData list) => new CategoryItem
    {
        Id = id,
        Title = list.name,
        Subtitle = FormatCount(list.Songs),
        Icon = "playlist",
        Gradient = "night",
        Wave = 1,
        Link = $"play/playlist?id={id}",
    }.ToJson();

    /// <summary>Builds the URL of a list that has only these songs, by their ids.</summary>
    internal static string BuildLink(string heading, IEnumerable<string> songs) =>
        $"play/?heading={heading}&m=minimized&songs={string.Join('+', songs)}";

    /// <summary>Whether a song is offered, and the learner hasn't hidden it. Lists of songs leave out all others, so
    /// rows and numbers have to as well.</summary>
    private bool IsShown(string song) => service.IsOffered(song) && !learner.MySongs.HiddenSongs.Contains(song);

    private string FormatCount(IEnumerable<string> songs) =>
        PlaylistCardRenderer.FormatSongCount(songs.Count(service.IsOffered));

    private JsonNode CreateCards(IEnumerable<string> songs) => service.GetSharedSongCards(songs, false).ToJsonArray();

    /// <summary>Creates a heading with a link to all songs, and a row of cards.</summary>
    private static IEnumerable<JsonNode> CreateRow(
        JsonNode item, string id, string link, JsonNode cards, bool isNew = false)
    {
        if (new MacroItem(item).Title is { } title)
            yield return new HeadingItem(title, link, New: isNew) { Id = id + "_title", Section = id }.ToJson();

        yield return new HorizontalListItem { Id = id, Height = RowHeight, Section = id, Content = cards }.ToJson();
    }
}
