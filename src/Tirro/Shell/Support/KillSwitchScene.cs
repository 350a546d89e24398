using Backend;
using Tirro.UI;

namespace Tirro.Shell;

/// What the learner sees of a version that was switched off, above all else.
public static class KillSwitchScene
{
    private const int Order = 30;

    public static SceneObject Build()
    {
        SceneObject view = new("View", active: false) { RectNode.Fill(), PageFrame.Ground() };
        KillSwitch kill = new()
        {
            FileUrl = CloudHosts.KillSwitch, StorePageLink = Deployment.DownloadPage, KillSwitchView = view,
            OnKilled = { static () => TirroLogic.Instance?.ShouldBlockLaunch = true },
        };
        return new("Kill switch") { new Canvas { Order = Order }, kill, view.With(Message(kill)) };
    }

    private static SceneObject Message(KillSwitch kill) => new("Message")
    {
        Place.Middle(340, 330), new VerticalGroup { Spacing = 16, ForceExpand = (true, false), Alignment = new(0.5f, 0.5f) },
        new SceneObject("Title") { Parts.Label("Time for a new Tirro", "Heading 1", align: HorizontalAlignment.Center) },
        new SceneObject("Words")
        {
            Parts.Label(
                "This version no longer works. Your songs and your progress are safe and wait for you in the new one.",
                "Body 1", align: HorizontalAlignment.Center),
        },
        Buttons.Primary("Get the new version", kill.OpenStore),
    };
}
