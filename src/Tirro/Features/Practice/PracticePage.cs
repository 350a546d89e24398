using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Browser;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>Today's practice, and everything else that one can practise.</summary>
internal static class PracticePage
{
    private const float Top = 64;

    /// <summary>In a wide window the page keeps the same distance from all edges.</summary>
    private const float Lower = 9;

    public static PageEntry Of(Configuration configuration) =>
        new("practicepage", "Practice", () => Build(configuration.Content.ContentAssets))
        {
            Icon = "practice", OtherRoute = "practice",
        };

    private static SceneObject Build(IAssetProvider assets)
    {
        var line = Place.Top(Top);
        return BrowserWithSongsView.Build(
            "Practice", assets, "practice.json", Top, PageFrame.Ground(),
            new("Head")
            {
                Place.Top(Top), new ListWidth(), new SceneObject("Line")
                {
                    line, Screens.Places(line, Place.Top(Top), Place.Top(Top, Lower)),
                    Parts.Text(
                        "Practice", "Heading 1", Place.Inside(PageFrame.Margin, 0, 200, 0),
                        vertical: VerticalAlignment.Middle),
                    ProgressionHeader.Build(Place.Right(PageFrame.Margin, ProgressionHeader.Width, 44)),
                },
            },
            Top + Lower);
    }
}
