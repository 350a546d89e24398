namespace Engine;

/// <summary>A template is the function that builds an object with a component of this type on its root. A copy is made
/// by calling it again; it is born inactive if the function says so.</summary>
public delegate SceneObject Template<out T>() where T : class;

public static class TemplateExtension
{
    /// <summary>Makes a copy below the parent, or as a root of the present scene. An active one has run its wake and
    /// enable steps when this returns.</summary>
    public static T Make<T>(this Template<T> template, SceneObject? parent) where T : class
    {
        var made = template();
        if (parent is not null)
            parent.Add(made);
        else
            Stage.Running.Scenes.Active.Add(made);
        return made.Get<T>() ??
            throw new InvalidOperationException($"The template of \"{made.Name}\" has no {typeof(T).Name}.");
    }
}
