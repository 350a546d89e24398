using Orvo.Usage;

namespace Modules.Splash;

using Promise = Orvo.Core.Promise;

/// <summary>The first scene of the application: starts everything else, and goes when that is ready.</summary>
public abstract class SplashController : SingletonBehaviourBase<SplashController>
{
    public int SceneIdToLoad { get; init; }

    public int SplashScreenSceneID { get; private set; }

    /// <summary>Nothing happens when there is no splash.</summary>
    public static void UnloadSplash() => RegisteredInstance.OrNull()?.UnloadSplashScene();

    /// <summary>Something covers the splash, so nothing on it needs to move.</summary>
    public static void Rest() => RegisteredInstance.OrNull()?.StopMoving();

    protected virtual void StopMoving() { }

    protected override void OnAwake()
    {
        AppPerformance.Instance?.TrackAppBeganBooting();
        SplashScreenSceneID = Object.Scene?.Index ?? 0;
    }

    /// <summary>It stays in its scene and goes with it, unlike other singletons.</summary>
    protected override void StartStep() => StartRoutine(Begin());

    protected virtual void LoadScene(int sceneId) => Stage.Running.Scenes.Open(sceneId, alone: true);

    protected virtual void UnloadSplashScene() => Stage.Running.Scenes.Close(SplashScreenSceneID);

    protected abstract Promise FixRotation();

    private IEnumerator<Wait> Begin()
    {
        OnStart();
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        DeviceManager.DeviceTypePromise.Then(_ => FixRotation()).Then(() => LoadScene(SceneIdToLoad));
    }
}
