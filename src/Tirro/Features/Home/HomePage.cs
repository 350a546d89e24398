using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Levels;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Home;

/// <summary>The home page, with a greeting and what to do next.</summary>
internal static class HomePage
{
    /// <summary>The height of the header above the cards.</summary>
    private const float HeaderHeight = 70;

    /// <summary>The height of the header in a large window, where all margins are equal.</summary>
    private const float TabletHeaderHeight = 88;

    /// <summary>The height of the greeting itself, which is a part of the header.</summary>
    private const float GreetingHeight = 66;

    public static PageEntry CreateEntry(Configuration configuration) =>
        new("home", "Home", () => Build(configuration.Content.ContentAssets)) { Icon = "home" };

    private static SceneObject Build(IAssetProvider assets)
    {
        var greeting = Greeting.Build();
        greeting.Add(GreetingRect(4));
        greeting.Add(Responsive.Layouts(GreetingRect(4), GreetingRect(4), GreetingRect(13)));
        return BrowserWithSongsView.Build(
            "Home", assets, "home.json", HeaderHeight, PageFrame.TopGradient(),
            new("Above")
            {
                Anchored.Top(HeaderHeight), new MatchListWidth(),
                greeting.With(
                    ProgressionHeader.Build(Anchored.Right(40, ProgressionHeader.Width, 44)),
                    Buttons.Icon("menu", MainMenu.Open, Anchored.Right(-8, 44, 44))),
            },
            TabletHeaderHeight, PageFrame.GetTopGradientColour(HeaderHeight));

        static RectNode GreetingRect(float y) => Anchored.Top(GreetingHeight, y, PageFrame.Margin);
    }
}
