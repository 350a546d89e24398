namespace Tamsil.Scene;

/// On a root of a scene: lets the scene appear and disappear in its own way.
public abstract class SceneTransitionController : Behaviour
{
    public abstract void SceneDidLoad();

    /// The scene is unloaded when this has ended.
    public abstract Task ScenePrepareUnload();
}
