using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Finds and moves objects in a list of siblings, fast enough for long lists that are sorted in one
/// frame.</summary>
internal static class SiblingOrder
{
    /// <summary>Returns the index, or -1. Searches from both ends, where objects are added and removed most.</summary>
    public static int IndexOf(List<SceneObject> siblings, SceneObject target)
    {
        var span = CollectionsMarshal.AsSpan(siblings);
        for (int first = 0, last = span.Length - 1; first <= last; first++, last--)
        {
            if (span[last] == target)
                return last;
            else if (span[first] == target)
                return first;
        }

        return -1;
    }

    /// <summary>Moves an object to this index. Returns false if it isn't in the list.</summary>
    public static bool Move(List<SceneObject> siblings, SceneObject moved, int index)
    {
        var from = IndexOf(siblings, moved);
        if (from < 0)
            return false;
        var span = CollectionsMarshal.AsSpan(siblings);
        index = Math.Clamp(index, 0, span.Length - 1);
        if (index < from)
            span[index..from].CopyTo(span[(index + 1)..]);
        else
            span[(from + 1)..(index + 1)].CopyTo(span[from..]);
        span[index] = moved;
        return true;
    }
}
