/*
 * Builds the persistent object that holds the kill switch, its canvas and a full-size view that
 * starts hidden. The switch shows or hides this view after its checks, and its two events set and
 * clear the flag that blocks the launch in the onboarding.
 */
using Backend;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The view of a blocked version, which covers everything.</summary>
internal static class KillSwitchScene
{
    /// <summary>The order of the canvas: above popups and toasts.</summary>
    private const int CanvasOrder = 30;

    public static Feature Entry { get; } = new() { PersistentObjects = [Build] };

    private static SceneObject Build()
    {
        // The order matters: the switch needs the view, and the message needs the switch for its
        // button, so the message joins the view last.
        SceneObject view = new("View", active: false) { RectNode.Fill(), PageFrame.Background() };
        KillSwitch kill = new()
        {
            FileUrl = CloudHosts.KillSwitch, StorePageLink = Deployment.DownloadPage, KillSwitchView = view,
            OnKilled = { static () => TirroLogic.Instance?.Onboarding.ShouldBlockLaunch = true },
            OnRevived = { static () => TirroLogic.Instance?.Onboarding.ShouldBlockLaunch = false },
        };
        // The switch sits beside the view, not inside it, so it can run its checks while the view
        // is inactive.
        return new("Kill switch") { new Canvas { Order = CanvasOrder }, kill, view.With(BuildMessage(kill)) };
    }

    private static SceneObject BuildMessage(KillSwitch kill) => new("Message")
    {
        Anchored.Middle(340, 380),
        new VerticalGroup { Spacing = 12, ForceExpand = (true, false), Alignment = new(0.5f, 0.5f) },
        new SceneObject("Picture")
        {
            new LayoutElement { Preferred = new(-1, 150) },
            Pictures.Medal(Anchored.Middle(128, 128), "sparkle", "streak gradient"),
        },
        BuildLine("Time for a new Tirro", "Heading 1"),
        BuildLine(
            "This version no longer works. Your songs and your progress are safe and wait for you in the new one.",
            "Body 1"),
        new SceneObject("Gap") { new LayoutElement { Preferred = new(-1, 4) } },
        Buttons.Primary("Get the new version", kill.OpenStore),
    };

    private static SceneObject BuildLine(string text, string style) =>
        new(text) { Parts.Label(text, style, align: HorizontalAlignment.Center) };
}
