using Tirro.Model;
using Tirro;

namespace Support;

/// The whole application, as a learner has it before them.
public abstract class ApplicationTest : CloudTest
{
    protected bool IsOpen => IsLoaded("Main") && !IsLoaded("Splash");

    protected bool IsLoaded(string scene) => Host.Stage.Scenes.Loaded.Any(s => s.Name == scene);

    /// Until the splash has made way.
    protected void Open()
    {
        Startup.Begin(Host.Stage, Cloud);
        Host.StepUntil(() => IsOpen);
    }

    /// And on to a page, by a learner who has done what is told of them.
    protected void Open(string address, Func<TirroModel, TirroModel>? learner = null)
    {
        Open();
        if (learner is not null)
            CoreModelLocator.CoreModel.Swap(learner);
        Host.Step();
        RouterSingleton.PushUrl(address);
        Host.Step(30);
    }
}
