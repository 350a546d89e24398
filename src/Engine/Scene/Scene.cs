namespace Engine;

/// <summary>Objects that are loaded and unloaded together.</summary>
public sealed class Scene(string name, int index = -1)
{
    public string Name { get; } = name;

    /// <summary>The index under which it was registered, or -1.</summary>
    public int Index { get; } = index;

    public IReadOnlyList<SceneObject> Roots => RootList;

    internal List<SceneObject> RootList { get; } = [];

    /// <summary>Whether the scene was unloaded. Objects that are added after that stay inactive.</summary>
    internal bool HasEnded { get; private set; }

    /// <summary>Makes the object a root of this scene. An active one has run its wake and enable steps on
    /// return.</summary>
    public void Add(SceneObject root) => root.EnterScene(this);

    /// <summary>Finds all components of this type on the roots themselves, not below them.</summary>
    public IEnumerable<T> GetAllOnRoots<T>() where T : class => RootList.SelectMany(r => r.GetAll<T>());

    internal void End()
    {
        HasEnded = true;
        while (RootList.Count > 0)
            RootList[^1].DestroyNow();
    }
}
