using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Explains a page at the first visit, and whenever the learner asks.</summary>
internal sealed class PageTutorial(
    string key, Func<TirrookeData, bool> wasShown, Func<TirrookeData, TirrookeData> remember,
    params IReadOnlyList<TutorialPage> pages)
{
    private readonly PopupTutorials _steps = TutorialScene.Build(
        [], [() => CoreModelLocator.CoreModel.CursorTirrookeData().Swap(remember)], pages);

    public SceneObject Object => _steps.Object;

    public SceneEvent Started => _steps.OnTutorialStarted;

    public SceneEvent Done => _steps.TutorialDone;

    /// <summary>The remote configuration knows it by its key, and may forbid it.</summary>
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
