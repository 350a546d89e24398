using Orvo.Usage;

namespace Modules.Splash;

/// <summary>The controller of the first scene, which starts everything else, and is unloaded when that is
/// ready.</summary>
public abstract class SplashController : SingletonBehaviourBase<SplashController>
{
    public int SceneIdToLoad { get; init; }

    public int SplashScreenSceneID { get; private set; }

    /// <summary>Unloads the splash screen, if there is one.</summary>
    public static void UnloadSplash() => RegisteredInstance.OrNull()?.UnloadSplashScene();

    /// <summary>Stops the animations while something covers the splash screen.</summary>
    public static void PauseAnimations() => RegisteredInstance.OrNull()?.StopAnimations();

    protected virtual void StopAnimations() { }

    protected override void OnAwake()
    {
        AppPerformance.Instance?.TrackAppBeganBooting();
        SplashScreenSceneID = Object.Scene?.Index ?? 0;
    }

    /// <summary>Starts the app. Unlike other singletons, this one stays in its scene.</summary>
    protected override void StartStep() => StartRoutine(Begin());

    protected virtual void LoadScene(int sceneId) => Stage.Running.Scenes.Open(sceneId, unloadOthers: true);

    protected virtual void UnloadSplashScene() => Stage.Running.Scenes.Close(SplashScreenSceneID);

    /// <summary>Rotates the screen if needed, before the next scene is loaded.</summary>
    protected abstract Promise FixRotation();

    private IEnumerator<Wait> Begin()
    {
        OnStart();
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        DeviceManager.DeviceTypePromise.Then(_ => FixRotation()).Then(() => LoadScene(SceneIdToLoad));
    }
}
