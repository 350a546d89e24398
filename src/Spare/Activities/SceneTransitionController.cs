namespace Tamsil.Scene;

/// <summary>Animates a scene as it appears and disappears. Belongs on a root of the scene.</summary>
public abstract class SceneTransitionController : Behaviour
{
    public abstract void SceneDidLoad();

    /// <summary>Called before the scene is unloaded, which waits for the result.</summary>
    public abstract Task ScenePrepareUnload();
}
