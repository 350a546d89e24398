namespace Engine;

/// <summary>Objects that are loaded and unloaded together.</summary>
public sealed class Scene(string name, int index = -1)
{
    public string Name { get; } = name;

    /// <summary>Its place in the list of the program's scenes; -1 for one that is not in it.</summary>
    public int Index { get; } = index;

    public IReadOnlyList<SceneObject> Roots => RootList;

    internal List<SceneObject> RootList { get; } = [];

    /// <summary>What is put into an ending scene does not come to life any more.</summary>
    internal bool HasEnded { get; private set; }

    /// <summary>Makes the object a root of this scene; if it is active, it comes to life inside this call.</summary>
    public void Add(SceneObject root) => root.EnterScene(this);

    /// <summary>All of this type on the roots themselves.</summary>
    public IEnumerable<T> GetAllOnRoots<T>() where T : class => RootList.SelectMany(r => r.GetAll<T>());

    internal void End()
    {
        HasEnded = true;
        while (RootList.Count > 0)
            RootList[^1].DestroyNow();
    }
}
