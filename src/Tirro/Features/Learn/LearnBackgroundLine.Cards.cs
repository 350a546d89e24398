/*
 * Finds the siblings of the line by name, with their heights and places in the list. The line must
 * have been added to the list first, since without a parent nothing is found.
 */
namespace Tirro.Learn;

/// <summary>An object in the list of cards through which the line runs.</summary>
internal readonly record struct ContentNodeInfo(string Name, SceneObject? Object, float Height, int Index);

internal sealed partial class LearnBackgroundLine
{
    // Finds objects in the list by their names.
    public IEnumerable<ContentNodeInfo> GetObjectsByName(string name) => (Object.Parent?.Children ?? [])
        .Select(static (child, i) => new ContentNodeInfo(child.Name, child, child.Rect.Height, i))
        .Where(node => node.Name == name);

    public IEnumerable<float> GetAllHeightsByName(string name) =>
        GetObjectsByName(name).Select(static node => node.Height);

    public float GetFirstHeightByName(string name)
    {
        foreach (var height in GetAllHeightsByName(name))
            return height;
        Log.Warning($"No object found with name '{name}'");
        return 0;
    }

    public ContentNodeInfo GetObjectByNameAndIndex(string name, int index)
    {
        // The index counts only objects of this name. Among children A, B, A, index 1 finds the
        // last, whose own Index is 2.
        var node = GetObjectsByName(name).ElementAtOrDefault(index);
        if (node.Object is null)
            Log.Warning($"No object found with name '{name}' at index {index}");
        return node;
    }
}
