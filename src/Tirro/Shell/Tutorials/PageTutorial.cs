using Tirro.Model;

namespace Tirro.Shell;

/// <summary>A tutorial that runs at the first visit of a page, and whenever the learner asks for it.</summary>
internal sealed class PageTutorial(
    string key, Func<TirrookeData, bool> wasShown, Func<TirrookeData, TirrookeData> markShown,
    params IReadOnlyList<TutorialPage> pages)
{
    private readonly PopupTutorials _tutorial = TutorialScene.Build(
        [], [() => CoreModelLocator.CoreModel.CursorTirrookeData().Swap(markShown)], pages);

    public SceneObject Object => _tutorial.Object;

    public SceneEvent Started => _tutorial.OnTutorialStarted;

    public SceneEvent Done => _tutorial.TutorialDone;

    /// <summary>Runs the tutorial, unless it was shown before or the remote configuration forbids it.</summary>
    public void RunAtFirstVisit()
    {
        if (!wasShown(CoreModelLocator.CoreModel.Value.TirrookeData) && TutorialOverlays.IsTutorialAllowed(key))
            Run();
    }

    public void Run()
    {
        if (!_tutorial.IsRunning)
            _tutorial.Activate().LogErrors();
    }
}
