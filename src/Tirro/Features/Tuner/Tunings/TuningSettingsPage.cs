/*
 * Assembles the page from a view, which reads and stores the tuning, and a content, which shows
 * the cards. BuildContent connects the content's events: a confirmation becomes a toast, and a
 * selection goes to the analytics. The title bar closes through the content, which picks the way
 * back.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The page on which the learner chooses a tuning.</summary>
internal static class TuningSettingsPage
{
    public const string PageUrl = "settings/tuning/";

    /// <summary>
    /// The entry is registered without the trailing slash, as "settings/tuning", while TuningChip
    /// pushes the address with it.
    /// </summary>
    public static PageEntry Entry { get; } = new(PageUrl.TrimEnd('/'), "Tuning", Build);

    private static Vector2 CellSize => new(0, TuningCard.Height);

    private static SceneObject Build() => ViewPage.Build("Tuning page", static page => new UkuleleSettingsView
    {
        SceneData = new() { OnClose = { RouterSingleton.GoBack } }, ViewContainer = new(page, BuildContent),
    });

    private static SceneObject BuildContent()
    {
        GridGroup grid = new() { Spacing = new(12) };
        // The grid has one column in portrait and two in landscape, with cells of the same height.
        SceneObject cards = new("Tunings")
        {
            grid, new AdjustGridLayoutCellSize(),
            new UkuleleSettingsLandscapeHelper
            {
                Grid = grid, Portrait = new(CellSize, 1), Landscape = new(CellSize, 2),
            },
            // Keeps the list as wide as the page, whatever the width of its cells was before.
            new LayoutElement { Min = new(0, -1), Preferred = new(0, -1) },
        };
        UkuleleSettingsViewContent content = new()
        {
            AllTunings = UkuleleModel.Ukulele, CardParent = cards, CardPrefab = TuningCard.Build,
            OnUserSelectedTuning = { static text => ToastManager.Show(text, position: ToastPosition.Bottom) },
        };
        // Attached while the content is being built, so the listener is in place before StartStep
        // subscribes to the tuning.
        UkuleleSettingsAnalytics.Subscribe(content);
        return new("Content")
        {
            RectNode.Fill(), content, PageFrame.Background(), PageFrame.TitleBar("Tuning", content.Close),
            PageFrame.Column(
                new ReadingWidth { MaxWidth = 860, Bottom = 24 }, PageFrame.TitleHeight, 16, BuildExplanation(), cards),
        };
    }

    private static SceneObject BuildExplanation() => new("Explanation")
    {
        Parts.Label(UkuleleModel.Ukulele.description, "Body 1"),
    };
}
