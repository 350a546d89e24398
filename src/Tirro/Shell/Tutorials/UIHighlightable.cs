namespace Tirro.Shell;

/// Can be pointed at from outside, by the name of its object.
public sealed class UIHighlightable : Behaviour
{
    private static readonly Dictionary<string, SceneObject> Registry = [];

    public static SceneObject? GetObjectByName(string name) => Registry.GetValueOrDefault(name);

    protected override void WakeStep()
    {
        if (!Registry.TryAdd(Object.Name, Object))
            Log.Error($"Highlightable gameobject names must be unique. Duplicate found: {Object.Name}");
    }

    protected override void DestroyStep()
    {
        if (GetObjectByName(Object.Name) == Object)
            Registry.Remove(Object.Name);
    }
}
