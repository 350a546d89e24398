namespace Tirro.Tests;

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
}
