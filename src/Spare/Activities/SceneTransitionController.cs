namespace Tamsil.Scene;

/// <summary>On a root of a scene: lets the scene appear and disappear in its own way.</summary>
public abstract class SceneTransitionController : Behaviour
{
    public abstract void SceneDidLoad();

    /// <summary>The scene is unloaded when this has ended.</summary>
    public abstract Task ScenePrepareUnload();
}
