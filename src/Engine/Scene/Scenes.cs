namespace Engine;

/// All loaded scenes.
public sealed class Scenes
{
    private readonly List<Scene> _loaded = [];

    public Scenes()
    {
        Lasting = new Scene("Lasting");
        _loaded.Add(Lasting);
    }

    /// Holds what outlives the other scenes.
    public Scene Lasting { get; }

    /// Where objects without a parent go.
    public Scene Active => _loaded[^1];

    public IReadOnlyList<Scene> Loaded => _loaded;

    /// Loads a scene beside those that are there.
    public Scene Load(string name, params IEnumerable<SceneObject> roots)
    {
        var scene = new Scene(name);
        _loaded.Add(scene);
        foreach (var root in roots)
            scene.Add(root);
        return scene;
    }

    /// Destroys the scene's objects inside this call.
    public void Unload(Scene scene)
    {
        Contract.Precondition(scene != Lasting, "The lasting scene stays.");
        while (scene.RootList.Count > 0)
            scene.RootList[^1].DestroyNow();
        _loaded.Remove(scene);
    }

    /// The first of this type in all loaded scenes.
    public T? Find<T>(bool withInactive = false) where T : class
    {
        foreach (var scene in _loaded)
            foreach (var root in scene.RootList)
                if (root.GetBelow<T>(withInactive) is { } found)
                    return found;
        return null;
    }
}
