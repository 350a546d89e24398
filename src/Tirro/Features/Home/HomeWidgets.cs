using Modules.Content.Music;
using Tirro.Challenge;
using Tirro.DailyPractice;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Shopify;
using Tirro.Songs;

namespace Tirro.Home;

[GenerateJson("daily_challenge")]
internal sealed partial record DailyChallengeItem() : CardItem;

/// <summary>The kinds of cards on the pages that show the learner's progress, and the placeholders for them in the JSON
/// of those pages.</summary>
internal static class HomeWidgets
{
    /// <summary>The height of the left cards on a wide page.</summary>
    private const float WideHeight = 189;

    public static IReadOnlyList<ContentItemTemplate> Templates { get; } =
    [
        new("home_continue", HomePageContinueWidgetRenderer.Build, HomePageContinueWidgetRenderer.Height)
        {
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

    /// <summary>Creates the functions that replace placeholders in a page's JSON by the learner's own cards.</summary>
    public static IReadOnlyDictionary<string, JsonMacroExpand.Macro> CreateMacros(
        MySongsWidgetState songs, IMusicContentService? music, bool hasLevels) =>
        new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["my_songs"] = item => songs.Items(item, CoreModelLocator.CoreModel.Value.MySongs, music),
            ["practice_sessions"] = static item =>
                AddSection(item, [PracticeSessionCardRenderer.RenderPracticeSession()]),
            ["practice_sessions_homecard"] = static _ => [PracticeSessionHomeWidgetRenderer.RenderPracticeSession()],
            ["home_continue"] = static _ => HomePageContinueWidgetState.ContinueFromHomeMacro(),
            ["progression_widget"] = _ =>
                hasLevels && Progression.ProgressionData.Value.UseProgressTrackers
                    ? [new ProgressionWidgetItem { Id = "progression_widget" }.ToJson()] : [],
            ["songs_for_today"] = static _ => [new TodaysSongsItem { Id = "songs_for_today" }.ToJson()],
            ["known_lessons"] = static item => AddSection(item, LearnedSkillCards.CreateLessonCards()),
            ["songs_you_can_play"] = item => AddSection(item, LearnedSkillCards.CreateSongCards(music)),
            ["promo_bar"] = static _ => PromotionalBanner.RenderPromotionalBanner(),
        };

    /// <summary>Puts the items into the section that the page gives for their placeholder. On a wide page, sections
    /// stand side by side.</summary>
    private static IEnumerable<JsonNode> AddSection(JsonNode placeholder, IEnumerable<JsonNode> items) =>
        items.Select(item => item.With("section", placeholder["section"]));

    /// <summary>A card that updates itself, and ignores its item.</summary>
    private sealed class SelfUpdatingCard : ContentItemRenderer
    {
        public static SceneObject BuildDailyChallenge() =>
            UI.Parts.With(DailyChallengeButton.Build(), new SelfUpdatingCard());

        public override void Render(JsonNode item, IContentRenderingContext context) { }
    }
}
