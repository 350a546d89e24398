using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Shows the chord library, and a popup that introduces it the first time.</summary>
public sealed class ChordLibraryPageView : ChordLibraryPageLink.SceneView
{
    private const string Unread = "unread";

    public ChordLibraryPageViewContent? ChordLibraryContent => ContentViewObject?.Get<ChordLibraryPageViewContent>();

    /// <summary>Introduces the chord library in a popup, after those that are already waiting. It resolves to <see
    /// cref="Unread"/> if the learner leaves the page before closing it.</summary>
    public static Promise<string> ShowWelcomePopup()
    {
        Dismissible ending = new();
        var popup = PopupFrame.Build(
            "Welcome to the chords", PopupFrame.Medal("chord-grid", "chords gradient"),
            PopupFrame.TitleAndText("Every chord, one place",
                "Choose a root and a type, hear it, and keep it with a heart."),
            PopupFrame.AnswerButtons(["Look one up"], _ => ending.Dismiss("ok"))).With(ending);
        return PopupManager.ShowAndAwait(popup, PopupManager.ResolveOnPageLeft(ending.Dismissed, Unread));
    }

    protected override void StartStep()
    {
        base.StartStep();
        Welcome().LogErrors();
    }

    private async Task Welcome()
    {
        var model = CoreModelLocator.CoreModel;
        await model.WaitFor(static m => m.ProfileLoaded);
        if (model.Value.ContentVisits.GetContentVisitState(SceneData.Url) == ContentState.Visited)
            return;
        await PopupManager.WaitForPendingPopups;
        if (!ActiveAndEnabled)
            return;
        if (await ShowWelcomePopup() == Unread)
            return;
        model.CursorContentVisits().Swap(
            visits => visits.WithContentVisitState(SceneData.Url, ContentState.Visited));
    }
}
