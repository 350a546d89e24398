/*
 * Maps the type name of a JSON item to the method that builds its card and to the card's layout.
 * The state classes replace the placeholders of a page by items, and an item finds its card
 * through the name under which it is listed in Templates. AddSection passes a placeholder's
 * section on to the items that replace it, as they would otherwise lose their place on a wide
 * page. SelfUpdatingCard adapts the daily challenge button, which needs no data from its item, to
 * the same scheme.
 */
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Shell;
using Tirro.Shopify;
using Tirro.Songs;

namespace Tirro.Home;

[GenerateJson("daily_challenge")]
internal sealed partial record DailyChallengeItem() : CardItem;

/// <summary>The kinds of cards on the pages that show the learner's progress.</summary>
internal static class HomeWidgets
{
    /// <summary>The height of the left cards on a wide page.</summary>
    private const float WideHeight = 189;

    /// <summary>
    /// The names have to equal those in the items' GenerateJson attributes, such as "way" for
    /// HomeLinkItem, so rename both together. The list is created once, but it holds build methods
    /// and not cards, so each call builds a new card. Entries without a height, such as "text",
    /// leave it to the template's default.
    /// </summary>
    public static IReadOnlyList<ContentItemTemplate> Templates { get; } =
    [
        new("home_continue", HomePageContinueWidgetRenderer.Build, HomePageContinueWidgetRenderer.Height)
        {
            // The left name is the template's property, and the right one is the constant above.
            // The progression card takes the same value, so both left cards are 189 high on a wide
            // page instead of their own heights, which is 150 for this one.
            Side = CardSide.Left, WideHeight = WideHeight,
        },
        new("practice_session_homecard", PracticeSessionHomeWidgetRenderer.Build,
            PracticeSessionHomeWidgetRenderer.Height) { Side = CardSide.Right },
        new("progression_widget", ProgressionWidgetRenderer.Build, ProgressionWidgetRenderer.Height)
        {
            Side = CardSide.Left, WideHeight = WideHeight,
        },
        new("songs_for_today", TodaysSongs.Build, TodaysSongs.Height) { WideHeight = TodaysSongs.WideHeight },
        new("daily_challenge", SelfUpdatingCard.BuildDailyChallenge, HomeLinkRenderer.Height) { Side = CardSide.Right },
        new("way", HomeLinkRenderer.Build, HomeLinkRenderer.Height, IsColumnItem: true) { FillsRow = true },
        new("heading", HeadingRenderer.Build, HeadingRenderer.Height),
        new("featured", FeaturedCardRenderer.Build, FeaturedCardRenderer.Height, IsColumnItem: true)
        {
            FillsRow = true,
        },
        new("text", ContentTextRenderer.Build),
        new("practice_sessions", PracticeSessionCardRenderer.Build),
        new("practice_sessions_disabled", PracticeSessionCardRenderer.Build),
        new("promo_banner", PromotionalBanner.Build, PromotionalBanner.Height),
        new("my_songs_switch", MySongsModeSwitchRenderer.Build, MySongsModeSwitchRenderer.Height),
        new("song", SongCardRenderer.Build, SongCardRenderer.Height, IsColumnItem: true),
        new("empty_fav", EmptyFavoriteCardRenderer.Build, EmptyFavoriteCardRenderer.Height),
        new("paragraph", ParagraphRenderer.Build),
        new("list", ContentTextLineRenderer.Build),
        new("practice_cards", PracticeCardGridRenderer.Build, PracticeCardGridRenderer.Height),
        new("link", LinkRenderer.Build, LinkRenderer.Height),
        new("bookmarks", HorizontalBookmarkSections.Build, HorizontalBookmarkSections.Height),
        new("songs_you_can_play", SongsYouCanPlayRenderer.Build, SongsYouCanPlayRenderer.Height),
        new("shop_button", ShopButtonRenderer.Build, ShopButtonRenderer.Height),
    ];

    /// <summary>Puts the items into the section that the page gives for their placeholder. On a wide page, sections
    /// stand side by side.</summary>
    public static IEnumerable<JsonNode> AddSection(JsonNode placeholder, IEnumerable<JsonNode> items) =>
        items.Select(item => item.With("section", placeholder["section"]));

    /// <summary>A card that updates itself, and ignores its item.</summary>
    private sealed class SelfUpdatingCard : ContentItemRenderer
    {
        /// <summary>
        /// The button has no renderer of its own kind here, so an instance of this class is
        /// attached to receive the Render call.
        /// </summary>
        public static SceneObject BuildDailyChallenge() =>
            UI.Parts.With(DailyChallengeButton.Build(), new SelfUpdatingCard());

        /// <summary>
        /// Empty because DailyChallengeItem adds no values to CardItem, so there is nothing to show
        /// from it.
        /// </summary>
        public override void Render(JsonNode json, IContentRenderingContext context) { }
    }
}
