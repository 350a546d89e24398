namespace Engine;

/// All loaded scenes.
public sealed partial class Scenes
{
    private readonly List<Scene> _loaded = [];

    public Scenes()
    {
        Lasting = new Scene("Lasting");
        _loaded.Add(Lasting);
    }

    /// Holds what outlives the other scenes.
    public Scene Lasting { get; }

    /// The newest one: where objects without a parent go.
    public Scene Active => _loaded[^1];

    public IReadOnlyList<Scene> Loaded => _loaded;

    /// Loads a scene beside those that are there. Its active objects have run their wake and enable steps on return.
    public Scene Load(string name, params IEnumerable<SceneObject> roots) => Load(new Scene(name), roots);

    /// Destroys the scene's objects inside this call.
    public void Unload(Scene scene)
    {
        Contract.Precondition(scene != Lasting, "The lasting scene stays.");
        if (_loaded.Remove(scene))
            scene.End();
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

    /// All of this type in all loaded scenes.
    public List<T> FindAll<T>(bool withInactive = false) where T : class
    {
        List<T> found = [];
        foreach (var scene in _loaded)
            foreach (var root in scene.RootList)
                root.Collect(found, withInactive);
        return found;
    }

    /// The first active object with this name.
    public SceneObject? Find(string name)
    {
        foreach (var scene in _loaded)
            foreach (var root in scene.RootList)
                if (root.FindActive(name) is { } found)
                    return found;
        return null;
    }

    /// The newest scene first, what outlives scenes last.
    internal void End()
    {
        while (_loaded.Count > 1)
            Unload(_loaded[^1]);
        Lasting.End();
    }

    private Scene Load(Scene scene, IEnumerable<SceneObject> roots)
    {
        _loaded.Add(scene);
        foreach (var root in roots)
            scene.Add(root);
        return scene;
    }
}
