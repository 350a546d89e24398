/*
 * Assembles the page of songs from a search field, a filter button, a chord filter and a list of
 * cards. Build makes the page object, with a view that gets Content as the maker of its parts, and
 * a loader that listens to the address. Content makes the controls first and the
 * PlayPageViewContent after them, because it requires the field, the clear button and the browser.
 * The controls reach it through a captured variable.
 */
using Orvo.UI;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

/// The page of songs, put together.
internal static class PlayPageScene
{
    private const float Top = 14;
    private const float FieldWidth = 320;
    private const float TabletFieldWidth = 440;

    /// At the end of the line, beside a field that is as wide as the page.
    private const float ButtonRoom = 72;

    private const float ListTop = 170;
    private const float WideListTop = 84;

    /// <summary>
    /// PlayPageViewContent also looks for the type "song" when it counts the results or saves them
    /// as a playlist, so that name can't change here alone.
    /// </summary>
    private static ContentItemTemplate[] Templates =>
    [
        new("song", SongCardRenderer.Build, SongCardRenderer.Height, IsColumnItem: true),
        new("browser_filters", BrowserFilterRenderer.Build, BrowserFilterRenderer.Height),
        new("browser_header", SongBrowserHeadingRenderer.Build, SongBrowserHeadingRenderer.Height),
        new("heading", HeadingRenderer.Build, HeadingRenderer.Height),
        new("horizontal_list", HorizontalListRenderer.Build), new("genre_carousel", GenreCarouselRenderer.Build),
        new("paragraph", ParagraphRenderer.Build), new("songs_by_id", SongCardFromId.Build),
        new("clear_filters", ClearFiltersRenderer.Build, ClearFiltersRenderer.Height),
        new("hidden_songs", WayRenderer.Hidden, WayRenderer.Height),
        new("self_assessment_songs", WayRenderer.Rated, WayRenderer.Height),
    ];

    public static SceneObject Build(TirroSongSearchDynamicContent assets)
    {
        SceneObject page = new("Songs") { RectNode.Fill() };
        page.Add(new PlayPageView
        {
            SceneData = new(assets),
            ViewContainer = new()
            {
                Content = Content, ContentParent = page, VisibilityMode = VisibilityAndActiveStatus.Nothing,
            },
        });
        page.Add(new ContentLoaderMixin { DefaultUrl = "play.json", ListenToUrl = true });
        return page;
    }

    private static SceneObject Content()
    {
        // Declared before the controls because their handlers capture the variable, not its
        // present value. It is filled below, before Content returns.
        PlayPageViewContent? content = null;
        var list = CardList.Build(Templates, Place.Inside(0, ListTop, 0, 0), out var browser);
        list.Add(Screens.Places(list.Rect, Place.Inside(0, WideListTop, 0, 0), Place.Inside(0, ListTop, 0, 0)));
        var search = Fields.Search("Songs, artists, chords", static _ => { }, Place.Top(Fields.Height));
        // The field stretches with the page, from the margin to 72 short of the right edge, where
        // the filter button stands.
        search.Rect.SetOffsets(new(PageFrame.Margin, -Top - Fields.Height), new(-ButtonRoom, -Top));
        search.Add(Screens.Places(
            search.Rect, Place.At(PageFrame.Margin, Top, FieldWidth, Fields.Height),
            Place.At(PageFrame.Margin, Top, TabletFieldWidth, Fields.Height)));
        // The field ends 72 from the right edge and the button begins 64 from it, which leaves a
        // gap of 8 whatever RoundSize is.
        var filters = Buttons.Round(
            "filter", () => FilterSheet.Show(content ?? throw new InvalidOperationException("There is nothing to filter.")),
            Place.TopRight(ButtonRoom - 8 - Buttons.RoundSize, Top, Buttons.RoundSize, Buttons.RoundSize),
            "white/default", "blue/700");
        filters.Add(Screens.Places(filters.Rect, Beside(FieldWidth), Beside(TabletFieldWidth)));
        var clear = Buttons.Icon(
            "close", () => content?.ClearSearchFieldAndChords(), Place.Right(2, Buttons.IconSize, Buttons.IconSize));
        // Gets a function, since content is still null here. In return, Changed shows the page's
        // chords in the filter after each update.
        var chords = ChordFilter.Build(() => content, out var filter);
        content = new()
        {
            SearchInputField = search.Get<TextField>() ?? throw new InvalidOperationException("Nothing to type into."),
            ClearButton = clear, Browser = browser,
            Changed = { page => filter.Show(page.PlayPage.ChordFilter) },
        };
        return new("Content")
        {
            RectNode.Fill(), content, search.With(clear), filters, chords, list,
        };

        // For a field of fixed width: the button follows it with the same gap of 8.
        static RectNode Beside(float field) =>
            Place.At(PageFrame.Margin + field + 8, Top, Buttons.RoundSize, Buttons.RoundSize);
    }
}
