namespace Engine;

/// <summary>All loaded scenes.</summary>
public sealed partial class Scenes
{
    private readonly List<Scene> _loaded = [];

    public Scenes()
    {
        Persistent = new Scene("Lasting");
        _loaded.Add(Persistent);
    }

    /// <summary>Holds what outlives the other scenes.</summary>
    public Scene Persistent { get; }

    /// <summary>The newest one: where objects without a parent go.</summary>
    public Scene Active => _loaded[^1];

    public IReadOnlyList<Scene> Loaded => _loaded;

    /// <summary>Loads a scene beside those that are there. Its active objects have run their wake and enable steps on
    /// return.</summary>
    public Scene Load(string name, params IEnumerable<SceneObject> roots) => Load(new Scene(name), roots);

    /// <summary>Destroys the scene's objects inside this call.</summary>
    public void Unload(Scene scene)
    {
        Contract.Precondition(scene != Persistent, "The lasting scene stays.");
        if (_loaded.Remove(scene))
            scene.End();
    }

    /// <summary>The first of this type in all loaded scenes.</summary>
    public T? Find<T>(bool withInactive = false) where T : class
    {
        foreach (var scene in _loaded)
        {
            foreach (var root in scene.RootList)
            {
                if (root.GetBelow<T>(withInactive) is { } found)
                    return found;
            }
        }

        return null;
    }

    /// <summary>All of this type in all loaded scenes.</summary>
    public List<T> FindAll<T>(bool withInactive = false) where T : class
    {
        List<T> found = [];
        foreach (var scene in _loaded)
        {
            foreach (var root in scene.RootList)
                root.Collect(found, withInactive);
        }

        return found;
    }

    /// <summary>The first active object with this name.</summary>
    public SceneObject? Find(string name)
    {
        foreach (var scene in _loaded)
        {
            foreach (var root in scene.RootList)
            {
                if (root.FindActive(name) is { } found)
                    return found;
            }
        }

        return null;
    }

    /// <summary>The newest scene first, what outlives scenes last.</summary>
    internal void End()
    {
        while (_loaded.Count > 1)
            Unload(_loaded[^1]);
        Persistent.End();
    }

    private Scene Load(Scene scene, IEnumerable<SceneObject> roots)
    {
        _loaded.Add(scene);
        foreach (var root in roots)
            scene.Add(root);
        return scene;
    }
}
