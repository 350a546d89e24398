namespace Engine;

/// <summary>Look-ups by class, base class or interface. An object that was destroyed is not found.</summary>
public sealed partial class SceneObject
{
    /// <summary>The first on this object.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found)
                return found;
        return null;
    }

    /// <summary>All on this object, in component order.</summary>
    public IEnumerable<T> GetAll<T>() where T : class => _components.OfType<T>();

    /// <summary>The first on this object or below it, depth first.</summary>
    public T? GetBelow<T>(bool withInactive = false) where T : class
    {
        if (!withInactive && !_active)
            return null;
        if (Get<T>() is { } own)
            return own;
        if (_children is not null)
            foreach (var child in _children)
                if (child.GetBelow<T>(withInactive) is { } found)
                    return found;
        return null;
    }

    /// <summary>All on this object and below it, depth first.</summary>
    public List<T> GetAllBelow<T>(bool withInactive = false) where T : class
    {
        List<T> found = [];
        Collect(found, withInactive);
        return found;
    }

    /// <summary>The nearest on this object or above it.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>A child by name, or one further down by a path with "/".</summary>
    public SceneObject? Find(string path)
    {
        var at = this;
        foreach (var name in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            at = at._children?.Find(c => c.Name == name);
            if (at is null)
                return null;
        }

        return at;
    }

    /// <summary>Calls the operation of this name, which takes a text, on all components that have it.</summary>
    public void Call(string operation, string text)
    {
        foreach (var component in _components.ToArray())
            NamedOperation.Find(component, operation, typeof(string))?.Invoke(text);
    }

    /// <summary>The first active object with this name, this one or one below it.</summary>
    internal SceneObject? FindActive(string name)
    {
        if (!_active)
            return null;
        if (Name == name)
            return this;
        foreach (var child in ChildList)
            if (child.FindActive(name) is { } found)
                return found;
        return null;
    }

    internal void Collect<T>(List<T> found, bool withInactive) where T : class
    {
        if (!withInactive && !_active)
            return;
        foreach (var component in _components)
            if (component is T match)
                found.Add(match);
        if (_children is not null)
            foreach (var child in _children)
                child.Collect(found, withInactive);
    }
}
