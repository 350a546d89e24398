using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Places in a list of siblings, which may be long and sorted in one frame.</summary>
internal static class SiblingOrder
{
    /// <summary>From both ends, where most come and go. -1 if it isn't there.</summary>
    public static int Find(List<SceneObject> siblings, SceneObject sought)
    {
        var span = CollectionsMarshal.AsSpan(siblings);
        for (int first = 0, last = span.Length - 1; first <= last; first++, last--)
        {
            if (span[last] == sought)
                return last;
            else if (span[first] == sought)
                return first;
        }

        return -1;
    }

    /// <summary>Only what lies between the two places is shifted.</summary>
    public static bool Move(List<SceneObject> siblings, SceneObject moved, int place)
    {
        var from = Find(siblings, moved);
        if (from < 0)
            return false;
        var span = CollectionsMarshal.AsSpan(siblings);
        place = Math.Clamp(place, 0, span.Length - 1);
        if (place < from)
            span[place..from].CopyTo(span[(place + 1)..]);
        else
            span[(from + 1)..(place + 1)].CopyTo(span[from..]);
        span[place] = moved;
        return true;
    }
}
