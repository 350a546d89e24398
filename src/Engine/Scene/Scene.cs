namespace Engine;

/// Objects that are loaded and unloaded together.
public sealed class Scene(string name)
{
    public string Name { get; } = name;

    public IReadOnlyList<SceneObject> Roots => RootList;

    internal List<SceneObject> RootList { get; } = [];

    /// Makes the object a root of this scene; if it is active, it comes to life inside this call.
    public void Add(SceneObject root) => root.EnterScene(this);
}
