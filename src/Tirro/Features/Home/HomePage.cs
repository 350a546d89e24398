using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Browser;
using Tirro.Rewards;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Greets the learner, and knows what to do next.</summary>
internal static class HomePage
{
    private const float Top = 74;

    public static PageEntry Of(Configuration configuration) =>
        new("home", "Home", () => Build(configuration.Content.ContentAssets)) { Icon = "home" };

    private static SceneObject Build(IAssetProvider assets)
    {
        var top = Greeting.Build();
        top.Add(Place.Top(66, 0, PageFrame.Margin));
        return BrowserWithSongsView.Build("Home", assets, "home.json", Top,
            PageFrame.Sky(),
            new("Above")
            {
                PageFrame.Edge(Place.Top(8, Top), PageFrame.SkyAt(Top)),
                new SceneObject("Head")
                {
                    Place.Top(Top), new ListWidth(),
                    top.With(
                        ProgressionHeader.Build(Place.Right(40, ProgressionHeader.Width, 44)),
                        Buttons.Icon("menu", MainMenu.Open, Place.Right(-8, 44, 44))),
                },
            });
    }
}
