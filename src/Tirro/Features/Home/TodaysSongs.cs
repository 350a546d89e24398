using Modules.Content.Music;
using Modules.Content.Search;
using Modules.Init;
using Tirro.Browser;
using Tirro.Learning;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.Rewards;

/// <summary>Three songs for this learner and this day.</summary>
public sealed class TodaysSongs : ContentItemRenderer
{
    public const float Height = 172;

    private const int MostRecent = 50;

    private readonly ContentItemRenderer _contentBrowser;

    private TodaysSongs(ContentItemRenderer contentBrowser) => _contentBrowser = contentBrowser;

    public static SceneObject Build()
    {
        var row = HorizontalListRenderer.Build();
        row.Add(RectNode.Fill());
        var browser = row.Get<ContentItemRenderer>() ?? throw new InvalidOperationException("The row shows no cards.");
        return new("Today's songs") { UI.Place.Top(Height), new Group(), new TodaysSongs(browser), row };
    }

    public override void Render(JsonNode item, IContentRenderingContext context) => Show(item, context).LogErrors();

    private async Task Show(JsonNode item, IContentRenderingContext context)
    {
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(TodaysSongs));
        var index = await ServiceManager.DependOn<MusicContentIndex>(typeof(TodaysSongs));
        await index.Built;
        if (!Exists)
            return;
        var model = CoreModelLocator.CoreModel.Value;
        UserProps.TryGetUserProperty("song_genre", out var genres);
        SelectionContext selection = new(music, index)
        {
            GenrePreferences = SelectionContext.GetGenrePreferences(genres),
            LearnedChords = ActivityDataManager.Instance?.GetLearnedChordsForLearningPathProgress() ?? [],
            ArtistPlayCount = model.MySongs.RecentlyPlayed.Take(MostRecent)
                .Where(music.IsOffered)
                .CountBy(id => music.SongForId(id).Artist).ToDictionary(),
            AssessedSongs = [.. model.ProgressionData.SongSelfAssessmentEvents.Values],
        };
        var songs = music.CreateSongCards(selection.SelectTodaysSongs(Stage.Running.Clock.LocalNow.Date), false);
        _contentBrowser.Render(item.With("content", item["content"].Items.Concat(songs).ToJsonArray()), context);
    }
}
