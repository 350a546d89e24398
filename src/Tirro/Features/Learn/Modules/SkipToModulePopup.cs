using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>Asks before a locked module is opened.</summary>
internal static class SkipToModulePopup
{
    /// <summary>Opens the popup. If the module has a name, the popup says what it is about.</summary>
    public static void Open(int moduleNumber, string link, string moduleName = "") =>
        TirroLogic.Popup(() => SetupPopup(moduleNumber, link, moduleName));

    private static SceneObject SetupPopup(int moduleNumber, string link, string moduleName)
    {
        Dismissible popup = new();
        // A link may open another page meanwhile.
        PopupManager.ResolveOnPageLeft(popup.Dismissed, "stay");
        var isNamed = moduleName.Length > 0;
        var answers = PopupFrame.AnswerButtons([$"Yes, skip to Module {moduleNumber}", "Stay here"], answer =>
        {
            popup.Dismiss(answer == 0 ? "skip" : "stay");
            if (answer != 0)
                return;
            if (ActivityDataManager.Instance is { } path)
                path.ContentVisitData.Swap(visits => visits.WithSkip(path.GetTuningType(), moduleNumber));
            RouterSingleton.PushUrl(link);
        });
        // Enter must not skip lessons by accident.
        answers.GetBelow<Shortcut>(withInactive: true)?.Enabled = false;
        return PopupFrame.Build(
            "Skip to module", PopupFrame.Medal("forward", isNamed ? "vibrant-1" : "streak gradient"),
            PopupFrame.TitleAndText(isNamed ? $"Skip to {moduleName}?" : "Skip ahead?", isNamed
                ? "You know the basics already? Then begin right there. The lessons before it wait for you."
                : $"You can come back to the lessons before Module {moduleNumber} any time."),
            answers).With(popup);
    }
}
