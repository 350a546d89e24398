using Tirro.Model;

namespace Tirro.Shell;

/// <summary>A tutorial that runs at the first visit of a page, and whenever the learner asks for it.</summary>
internal sealed class PageTutorial(
    string key, Func<TirrookeData, bool> wasShown, Func<TirrookeData, TirrookeData> remember,
    params IReadOnlyList<TutorialPage> pages)
{
    private readonly PopupTutorials _steps = TutorialScene.Build(
        [], [() => CoreModelLocator.CoreModel.CursorTirrookeData().Swap(remember)], pages);

    public SceneObject Object => _steps.Object;

    public SceneEvent Started => _steps.OnTutorialStarted;

    public SceneEvent Done => _steps.TutorialDone;

    /// <summary>Runs the tutorial, unless it was shown before or the remote configuration forbids it.</summary>
    public void Begin()
    {
        if (!wasShown(CoreModelLocator.CoreModel.Value.TirrookeData) && TutorialOverlays.IsTutorialAllowed(key))
            Explain();
    }

    public void Explain()
    {
        if (!_steps.IsRunning)
            _steps.Activate().LogErrors();
    }
}
