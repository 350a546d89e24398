/*
 * Creates the entry of the practice page, and builds it as a browser for practice.json below a
 * head with the title and the progression. The entry holds a delegate, so the content assets are
 * read from the configuration when the page is built.
 */
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Home;
using Tirro.Levels;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The page with today's practice, and all exercises.</summary>
internal static class PracticePage
{
    private const float Top = 64;

    /// <summary>How much lower the title is in a wide window.</summary>
    private const float WideTitleOffset = 9;

    public static PageEntry CreateEntry(Configuration configuration) =>
        new("practicepage", "Practice", () => Build(configuration.Content.ContentAssets))
        {
            Icon = "practice", AliasRoute = "practice",
        };

    private static SceneObject Build(IAssetProvider assets)
    {
        // This node is both placed in the line and handed to the responsive layouts, which must
        // act on the very node that positions the line.
        var line = Anchored.Top(Top);
        return BrowserWithSongsView.Build(
            "Practice", assets, "practice.json", Top, PageFrame.Background(),
            new("Head")
            {
                Anchored.Top(Top), new MatchListWidth(), new SceneObject("Line")
                {
                    line, Responsive.Layouts(line, Anchored.Top(Top), Anchored.Top(Top, WideTitleOffset)),
                    Parts.Text(
                        "Practice", "Heading 1", Anchored.Inside(PageFrame.Margin, 0, 200, 0),
                        vertical: VerticalAlignment.Middle),
                    ProgressionHeader.Build(Anchored.Right(PageFrame.Margin, ProgressionHeader.Width, 44)),
                },
            },
            Top + WideTitleOffset);
    }
}
