using Modules.UI.Developer;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro;

using TaskSwitch = Modules.UI.TaskSwitch;

/// <summary>The page for developers, with tools that help on a learner's computer. It can only be opened by its
/// URL.</summary>
internal static class DeveloperFeature
{
    public static Feature Entry { get; } = new()
    {
        Pages = [new("developer", "Developers", Build)],
        PersistentObjects = [static () => new("Task switch") { new TaskSwitch.Watcher() }],
    };

    private static SceneObject Build() => new("Developers")
    {
        RectNode.Fill(), PageFrame.Background(), PageFrame.TitleBar("Developers", RouterSingleton.GoBack),
        PageFrame.Column(PageFrame.TitleHeight, 24, 8,
            Sections.Caption("Find this device"),
            Rows.Card("Device",
                BuildSmokeSignalRow(),
                Rows.Link("share", "Copy the push token", static () => FBTokenHelper.PrintFcmToken().LogErrors()),
                Rows.Link("lock", "Copy the installation token",
                    static () => FBTokenHelper.SendToken().LogErrors())),
            Sections.Caption("Each of these ends the program"),
            Rows.Card("Endings",
                Rows.Link("user", "Account deleted",
                    static () => QuitApplicationBehaviour.QuitApplication(false).LogErrors()),
                Rows.Link("user", "Account connected", QuitApplicationBehaviour.OnCredentialsLinked),
                Rows.Link("warning", "Test crash", static () => CrashTestSuite.Crash().LogErrors()))),
    };

    /// <summary>Builds a row that reports this device to the cloud after seven quick taps, so that a developer finds it
    /// among all others.</summary>
    private static SceneObject BuildSmokeSignalRow()
    {
        var row = Rows.ReadOnly("flame", "Smoke signal", Rows.Value("Seven quick taps"));
        row.Add(new Touchable());
        row.Add(new DeveloperSmokeSignal());
        return row;
    }
}
