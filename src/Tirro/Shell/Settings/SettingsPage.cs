using Orvo.UI;
using Tirro.UI;

namespace Tirro.Shell;

/// What the learner can set, and what there is to know about the program.
public static class SettingsPage
{
    public static PageEntry Entry { get; } = new("settings", "Settings", Build);

    private static SceneObject Build() => new("Settings")
    {
        RectNode.Fill(), PageFrame.Ground(),
        PageFrame.TitleBar("Settings", RouterSingleton.GoBack),
        PageFrame.Column(PageFrame.TitleHeight, 24, 8,
            Sections.Caption("About"), Rows.Card("About", Rows.Fact("info", "Version", Rows.Value(Stage.Running.Host.Program.Version)))),
    };
}
