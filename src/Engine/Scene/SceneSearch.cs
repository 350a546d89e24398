namespace Engine;

/// <summary>Finds components by class, base class or interface, and objects by name. Destroyed ones aren't
/// found.</summary>
public static class SceneSearch
{
    /// <summary>Finds the first component on this object.</summary>
    public static T? Get<T>(this SceneObject target) where T : class
    {
        foreach (var component in target.ComponentList)
        {
            if (component is T found)
                return found;
        }

        return null;
    }

    /// <summary>Finds all components on this object, in their order.</summary>
    public static IEnumerable<T> GetAll<T>(this SceneObject target) where T : class => target.ComponentList.OfType<T>();

    /// <summary>Finds the first component on this object or below it, depth first.</summary>
    public static T? GetBelow<T>(this SceneObject target, bool withInactive = false) where T : class
    {
        if (!withInactive && !target.Active)
            return null;
        if (target.Get<T>() is { } component)
            return component;
        foreach (var child in target.ChildList)
        {
            if (child.GetBelow<T>(withInactive) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>Finds all components on this object and below it, depth first.</summary>
    public static List<T> GetAllBelow<T>(this SceneObject target, bool withInactive = false) where T : class
    {
        List<T> found = [];
        target.Collect(found, withInactive);
        return found;
    }

    /// <summary>Finds the nearest component on this object or above it.</summary>
    public static T? GetAbove<T>(this SceneObject target) where T : class
    {
        for (var ancestor = target; ancestor is not null; ancestor = ancestor.Parent)
        {
            if (ancestor.Get<T>() is { } found)
                return found;
        }

        return null;
    }

    /// <summary>Finds a child by its name, or a descendant by its path, with "/" between the names.</summary>
    public static SceneObject? Find(this SceneObject target, string path)
    {
        SceneObject? current = target;
        foreach (var name in path.Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            current = current.ChildList.Find(c => c.Name == name);
            if (current is null)
                return null;
        }

        return current;
    }

    /// <summary>Calls the method with this name and one text parameter on all components that have it.</summary>
    public static void Call(this SceneObject target, string operation, string text)
    {
        foreach (var component in target.ComponentList.ToArray())
            NamedOperation.FindByArgumentType(component, operation, typeof(string))?.Invoke(text);
    }

    /// <summary>Finds the first active object with this name, in this tree.</summary>
    internal static SceneObject? FindActive(this SceneObject target, string name)
    {
        if (!target.Active)
            return null;
        if (target.Name == name)
            return target;
        foreach (var child in target.ChildList)
        {
            if (child.FindActive(name) is { } found)
                return found;
        }

        return null;
    }

    internal static void Collect<T>(this SceneObject target, List<T> found, bool withInactive) where T : class
    {
        if (!withInactive && !target.Active)
            return;
        foreach (var component in target.ComponentList)
        {
            if (component is T match)
                found.Add(match);
        }

        foreach (var child in target.ChildList)
            child.Collect(found, withInactive);
    }
}
