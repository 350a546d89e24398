using Backend;
using Tirro.UI;

namespace Tirro.Shell;

/// What the learner sees of a version that was switched off.
public static class KillSwitchScene
{
    private const int Order = 30;

    public static SceneObject Build(TirroLogic logic)
    {
        KillSwitch? kill = null;
        SceneObject view = new("View", active: false)
        {
            new Canvas { Order = Order }, PageFrame.Ground(),
            new SceneObject("Message")
            {
                Place.Middle(340, 330), new VerticalGroup { Spacing = 16, ForceExpand = (true, false), Alignment = new(0.5f, 0.5f) },
                new SceneObject("Title") { Parts.Label("Time for a new Tirro", "Heading 1", align: HorizontalAlignment.Center) },
                new SceneObject("Words")
                {
                    Parts.Label(
                        "This version no longer works. Your songs and your progress are safe and wait for you in the new one.",
                        "Body 1", align: HorizontalAlignment.Center),
                },
                Buttons.Primary("Get the new version", () => kill?.OpenStore()),
            },
        };
        kill = new()
        {
            FileUrl = CloudHosts.KillSwitch, StorePageLink = Deployment.DownloadPage, KillSwitchView = view,
            OnKilled = { () => logic.ShouldBlockLaunch = true },
        };
        return new("Kill switch") { kill, view };
    }
}
