namespace Engine;

/// <summary>Builds an object with a component of this type on its root. Each call returns a new one, which is inactive
/// if the function makes it so.</summary>
public delegate SceneObject Template<out T>() where T : class;

public static class TemplateExtension
{
    /// <summary>Builds an object below the parent, or as a root of the active scene if that is null, and returns its
    /// component of this type. An active object has run its wake and enable steps on return.</summary>
    public static T Make<T>(this Template<T> template, SceneObject? parent) where T : class
    {
        var instance = template();
        if (parent is not null)
            parent.Add(instance);
        else
            Stage.Running.Scenes.Active.Add(instance);
        return instance.Get<T>() ??
            throw new InvalidOperationException($"The template of \"{instance.Name}\" has no {typeof(T).Name}.");
    }
}
