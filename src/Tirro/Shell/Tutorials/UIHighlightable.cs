/*
 * Keeps a map from object names to objects in the stage's state, filled as components wake and
 * emptied as they are destroyed.
 */
namespace Tirro.Shell;

/// <summary>Marks an object that links can highlight by its name.</summary>
public sealed class UIHighlightable : Behaviour
{
    public static SceneObject? GetObjectByName(string name) => Stage.GetState<State>().GetValueOrDefault(name);

    protected override void WakeStep()
    {
        if (!Stage.GetState<State>().TryAdd(Object.Name, Object))
            Log.Error($"Highlightable gameobject names must be unique. Duplicate found: {Object.Name}");
    }

    protected override void DestroyStep()
    {
        // A duplicate was never registered, so its end must leave the first object's entry alone.
        if (GetObjectByName(Object.Name) == Object)
            Stage.GetState<State>().Remove(Object.Name);
    }

    private sealed class State : Dictionary<string, SceneObject>;
}
