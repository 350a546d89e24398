namespace Engine;

/// <summary>The loaded scenes, and those that the program has registered to be loaded by name or index.</summary>
public sealed partial class Scenes
{
    private readonly List<Scene> _loaded = [];

    public Scenes()
    {
        Persistent = new Scene("Persistent");
        _loaded.Add(Persistent);
    }

    /// <summary>The scene of objects that stay when others are unloaded.</summary>
    public Scene Persistent { get; }

    /// <summary>The newest scene, where objects without a parent go.</summary>
    public Scene Active => _loaded[^1];

    public IReadOnlyList<Scene> Loaded => _loaded;

    /// <summary>Loads a scene beside the others. Its active objects have run their wake and enable steps on
    /// return.</summary>
    public Scene Load(string name, params IEnumerable<SceneObject> roots) => Load(new Scene(name), roots);

    /// <summary>Unloads a scene. Its objects have run their destroy steps on return.</summary>
    public void Unload(Scene scene)
    {
        Contract.Precondition(scene != Persistent, "The persistent scene can't be unloaded.");
        if (_loaded.Remove(scene))
            scene.End();
    }

    /// <summary>Finds the first component of this type in all loaded scenes.</summary>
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

    /// <summary>Finds all components of this type in all loaded scenes.</summary>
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

    /// <summary>Finds the first active object with this name in all loaded scenes.</summary>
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

    /// <summary>Unloads all scenes, the newest first and the persistent one last.</summary>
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
