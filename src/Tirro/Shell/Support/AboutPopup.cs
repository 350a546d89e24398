using Modules.UI.Developer;
using Tirro.UI;

namespace Tirro.Shell;

/// <summary>The popup "About Tirro", with the version, the learner's code for support, and the licences.</summary>
internal static class AboutPopup
{
    /// <summary>The licences of the packages, written by the build.</summary>
    private const string NoticesFile = "NOTICES.txt";

    public static void Show()
    {
        Dismissible dismissible = new();
        var build = Parts.Label("", "Body 2", align: HorizontalAlignment.Center);
        PopupManager.ShowAndAwait(PopupFrame.Build(
            "About", PopupFrame.Medal("info"),
            PopupFrame.TitleAndText("About Tirro", "When you write to us, this tells us who you are:"),
            new SceneObject("Build") { new AppVersionInfo(), new Touchable(), new DeveloperSmokeSignal(), build },
            PopupFrame.AnswerButtons(["Copy it", "Licences", "Close"], Answer)).With(dismissible),
            dismissible.Dismissed);

        void Answer(int index)
        {
            if (index == 0)
                Clipboard.Copy(build.Text);
            if (index == 1 && !Stage.Running.Host.OpenPackagedFile(NoticesFile))
                ToastManager.Show($"The licences stand in {NoticesFile}, beside the program.", Theme.Icon("info"));
            dismissible.Dismiss();
        }
    }
}
