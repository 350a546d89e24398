namespace Tirro.Shell;

/// <summary>Can be pointed at from outside, by the name of its object.</summary>
public sealed class UIHighlightable : Behaviour
{
    public static SceneObject? GetObjectByName(string name) => Stage.Of<Registry>().GetValueOrDefault(name);

    protected override void WakeStep()
    {
        if (!Stage.Of<Registry>().TryAdd(Object.Name, Object))
            Log.Error($"Highlightable gameobject names must be unique. Duplicate found: {Object.Name}");
    }

    protected override void DestroyStep()
    {
        if (GetObjectByName(Object.Name) == Object)
            Stage.Of<Registry>().Remove(Object.Name);
    }

    private sealed class Registry : Dictionary<string, SceneObject>;
}
