using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Tirro.Home;

[GenerateJson("songs_for_today")]
internal sealed partial record TodaysSongsItem() : CardItem
{
    /// <summary>The items of cards that come before the songs.</summary>
    public JsonNode Content { get; init; } = JsonNode.Missing;
}

/// <summary>Replaces the placeholder for today's songs by their card, which chooses the songs itself.</summary>
internal static class TodaysSongsWidgetState
{
    public static JsonNode Process(JsonNode page) =>
        JsonMacroExpand.PerformContentMacroExpansion(page, new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["songs_for_today"] = static _ => [new TodaysSongsItem { Id = "songs_for_today" }.ToJson()],
        });
}

/// <summary>Shows at least three songs for today: as many as fit, and one that is cut off at the right edge.</summary>
public sealed class TodaysSongs : ContentItemRenderer, ISizeListener
{
    public const float Height = 172;

    /// <summary>The height in a wide window, where the cards are larger.</summary>
    public const float WideHeight = 238;

    /// <summary>The number of recently played songs that show which artists the learner likes.</summary>
    private const int MaxRecentSongs = 50;

    /// <summary>The chords of this many modules count as known by every learner. The second module ends with the first
    /// song that has more than one chord.</summary>
    private const int FirstModuleCount = 2;

    /// <summary>A strumming pattern is near if one of the next modules teaches it, up to this one.</summary>
    private const int NearModules = 5;

    private (JsonNode Item, IContentRenderingContext Context, int Count)? _rendered;
    private ContentItemRenderer? _contentBrowser;

    private TodaysSongs() { }

    /// <summary>Whether the page is wide enough for large cards.</summary>
    private bool IsLarge => Rect.Height > Height;

    private int Count
    {
        get
        {
            var (width, gap) = IsLarge
                ? (SmallSongCardRenderer.LargeWidth, HorizontalListRenderer.LargeGap)
                : (SmallSongCardRenderer.Width, HorizontalListRenderer.Gap);
            return Math.Max(SelectionContext.SongCount, 1 + (int)((Rect.Width + gap) / (width + gap)));
        }
    }

    public static SceneObject Build() =>
        new("Today's songs") { UI.Anchored.Top(Height), new Group(), new TodaysSongs() };

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _contentBrowser ??= BuildRow();
        _rendered = (item, context, Count);
        Show(item, context).LogErrors();
    }

    public void SizeChanged()
    {
        if (_rendered is var (item, context, count) && count != Count)
            Render(item, context);
    }

    /// <summary>Returns the chords that the learner knows, and those of the first modules.</summary>
    private static IReadOnlyList<string> GetKnownChords(ActivityDataManager path) =>
    [
        .. path.GetLearnedChordsForLearningPathProgress().Union(path.GetChordsForLearningPathAt(FirstModuleCount)),
    ];

    private ContentItemRenderer BuildRow()
    {
        var row = IsLarge ? HorizontalListRenderer.BuildLarge() : HorizontalListRenderer.Build();
        row.Add(RectNode.Fill());
        Object.Add(row);
        return row.Get<ContentItemRenderer>()
            ?? throw new InvalidOperationException("The row has no ContentItemRenderer.");
    }

    private async Task Show(JsonNode item, IContentRenderingContext context)
    {
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(TodaysSongs));
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(TodaysSongs));
        await index.Built;
        if (!Exists)
            return;
        UserProps.TryGetUserProperty("song_genre", out var genres);
        var songs = TodaysSelection.GetOrSelect(
            music, genres, (day, lastShown) =>
                CreateSelection(music, index, genres, lastShown).SelectSongs(day, TodaysSelection.Count));
        var cards = music.CreateSongCards(songs.Take(Count), false);
        var content = new TodaysSongsItem(item).Content.Items.Concat(cards).ToJsonArray();
        _contentBrowser?.Render(item.With("content", content), context);
    }

    private static SelectionContext CreateSelection(
        IMusicContentService music, MusicContentIndex index, string? genres, IReadOnlyCollection<string> lastShown)
    {
        var model = CoreModelLocator.CoreModel.Value;
        var path = ActivityDataManager.Instance;
        return new(music, index)
        {
            GenrePreferences = SelectionContext.GetGenrePreferences(genres),
            LearnedChords = path is null ? [] : GetKnownChords(path),
            IsExperienced = Progression.IsExperienced(),
            LastShown = lastShown,
            Strums = path?.GetStrumsTaughtWithin(NearModules) ?? [],
            ArtistPlayCount = model.MySongs.RecentlyPlayed.Take(MaxRecentSongs)
                .Where(music.IsOffered)
                .CountBy(id => music.SongForId(id).Artist).ToDictionary(),
            AssessedSongs = [.. model.ProgressionData.SongSelfAssessmentEvents.Values],
        };
    }
}
